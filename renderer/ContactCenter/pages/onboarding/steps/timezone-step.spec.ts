/*
 * Checks in a rendered page that a time zone picked in the onboarding step survives a second
 * delivery of the configuration. The config query, analytics and onboarding services are replaced
 * by stubs, so the only moving part is a signal that the test sets itself.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { OnboardingService } from '@data/user-details/onboarding.service';
import { page } from 'vitest/browser';
import { OnboardingAnalyticsService } from '../onboarding-analytics.service';
import { TimezoneStepComponent } from './timezone-step.component';

it('keeps the chosen time zone when the configuration is loaded again', async () => {
  const timeZones = [{ Id: 'Asia/Tokyo', Name: 'Tokyo' }];
  const config = signal({ timeZones });
  TestBed.configureTestingModule({
    providers: [
      { provide: ConfigStateQuery, useValue: { selectSignal: () => config } },
      { provide: OnboardingAnalyticsService, useValue: { sendEvent: () => undefined } },
      { provide: OnboardingService, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(TimezoneStepComponent);
  const zone = page.getByRole('button', { name: /Time zone/ });
  await zone.click();
  await page.getByRole('menuitem', { name: 'Tokyo' }).click();
  await expect.element(zone).toHaveTextContent('Tokyo');
  // A new object around the same array still notifies the signal's readers, because signals
  // compare by identity by default.
  config.set({ timeZones });
  await fixture.whenStable();
  await expect.element(zone).toHaveTextContent('Tokyo');
});
