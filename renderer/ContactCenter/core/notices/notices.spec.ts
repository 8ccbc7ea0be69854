/*
 * These tests cover the choice of the header's notice, first as a pure function and then through
 * the store, query and service together. The backend call and the rights signal are faked, while
 * the release data and the cookie are set directly. `shown` gives the type that the header would
 * display at that moment.
 */
import { TestBed } from '@angular/core/testing';
import type { NewReleaseData } from '@bridge/channels.model';
import { ReloadTriggerService } from '@core/realtime/reload-trigger.service';
import { fake } from '@core/testing/fake';
import { VersionUpdateStore } from '@core/version-update/version-update.store';
import { Subject } from 'rxjs';
import { findMostUrgentNotice, createHeaderNotification } from './header-notification.model';
import { HeaderNotificationsApiService } from './header-notifications-api.service';
import { HeaderNotificationsQuery } from './header-notifications.query';
import { HeaderNotificationsService } from './header-notifications.service';

// Urgency is the level's weight plus the priority. In the first row, emergency has 20 + 70 = 90,
// manage 20 + 60 = 80 and timezone 10 + 0 = 10. In the second, appUpdate wins with 0 + 130 = 130
// over accessUpdated with 10 + 110 = 120. Unknown types and the microphone notice have no banner,
// so they can't win.
it.each([
  [['timezone', 'manage', 'emergency'], true, 'emergency'],
  [['emergency', 'appUpdate', 'accessUpdated'], true, 'appUpdate'],
  [['unknown', 'microphone', 'timezone'], true, 'timezone'],
  [['microphone', 'timezone'], false, undefined],
])(
  'of the notices %o, with a different clock: %s, shows %s',
  (types, isClockDifferent, expected) => {
    const notices = types.map(createHeaderNotification);
    expect(findMostUrgentNotice(notices, isClockDifferent)?.type).toBe(expected);
  },
);

function setUp(loadUserNotifications: () => Promise<string[]>) {
  const rights$ = new Subject<'rights'>();
  TestBed.configureTestingModule({
    providers: [
      fake(HeaderNotificationsApiService, { loadUserNotifications }),
      fake(ReloadTriggerService, { on: () => rights$ }),
    ],
  });
  const shown: (string | undefined)[] = [];
  TestBed.inject(HeaderNotificationsQuery).firstActual$.subscribe((notice) =>
    shown.push(notice?.type),
  );
  // `toObservable` emits from an effect, so the tick has to run before the latest value is read.
  return { rights$, shown: () => (TestBed.tick(), shown.at(-1)) };
}

it("shows the page's own notices even if the service's notices can't be loaded", async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { rights$, shown } = setUp(() => Promise.reject(new Error('Not now')));
  expect(shown()).toBeUndefined();
  rights$.next('rights');
  expect(shown()).toBe('accessUpdated');
});

it('shows closed notices again after a change of the profile if they still apply', async () => {
  // The fake reads this variable on each load, so a later assignment changes the next response.
  let types = ['emergency'];
  const { rights$, shown } = setUp(async () => types);
  const service = TestBed.inject(HeaderNotificationsService);
  await vi.waitFor(() => expect(shown()).toBe('emergency'));
  service.emitClose('emergency');
  // Closing only removes the notice from the store. The backend still lists it, so the next sync
  // brings it back.
  expect(shown()).toBeUndefined();
  await service.syncNotifications();
  expect(shown()).toBe('emergency');

  rights$.next('rights');
  const newReleaseData = { releaseName: '2.0.0' } as NewReleaseData;
  const data = { version: '1.0.0', isFirstRunAfterUpdate: false, newReleaseData };
  TestBed.inject(VersionUpdateStore).update({ data });
  await vi.waitFor(() => expect(shown()).toBe('appUpdate'));
  service.emitClose('appUpdate');
  // The access notice was there all along, but 120 ranks below the 130 of the release notice.
  expect(shown()).toBe('accessUpdated');
  types = [];
  await service.syncNotifications();
  // The empty response removes the older access notice, while the release notice is added again
  // from the page's data. Closing that one therefore leaves nothing to show.
  expect(shown()).toBe('appUpdate');
  service.emitClose('appUpdate');
  expect(shown()).toBeUndefined();
});

it('deletes the time zone cookie when the time zone notice is closed', async () => {
  // Without this cookie the clock counts as matching, and the time zone notice would be filtered
  // out.
  document.cookie = '_bv_timezoneOffset=-360; path=/';
  const { shown } = setUp(async () => ['timezone']);
  await vi.waitFor(() => expect(shown()).toBe('timezone'));
  TestBed.inject(HeaderNotificationsService).emitClose('timezone');
  expect(document.cookie).not.toContain('_bv_timezoneOffset');
});
