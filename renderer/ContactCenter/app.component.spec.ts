import { TestBed } from '@angular/core/testing';
import { DateTime, Settings } from 'luxon';
import { AppComponent } from './app.component';
import { applicationProviders } from './app.providers';
import { ConfigStore } from '@core/config/config.store';
import type { ConfigDocument } from '@core/config/config-document.model';

const setZone = (timezone_id: string) =>
  TestBed.inject(ConfigStore).update({ profile: { timezone_id } as ConfigDocument['profile'] });

it("shows times in the zone of the user's profile, and follows its changes", () => {
  TestBed.configureTestingModule({ providers: applicationProviders });
  TestBed.createComponent(AppComponent);
  const zones = ['', 'Asia/Kolkata', 'Australia/Sydney', 'Mars/Base'].map((zone) => {
    setZone(zone);
    return DateTime.now().zoneName;
  });
  const { timeZone } = new Intl.DateTimeFormat().resolvedOptions();
  expect(zones).toEqual([timeZone, 'Asia/Kolkata', 'Australia/Sydney', timeZone]);
  expect(Settings.defaultLocale).toBe('en-US');
});
