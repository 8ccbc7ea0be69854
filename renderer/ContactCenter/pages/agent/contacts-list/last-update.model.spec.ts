/*
 * Checks the update texts against a fixed time and zone, so that results don't depend on the
 * machine.
 */
import { Settings } from 'luxon';
import { getLastUpdateTimeString } from './last-update.model';

beforeEach(() => {
  Settings.defaultZone = 'America/Chicago';
  vi.useFakeTimers({ now: new Date('2026-12-31T15:07:00-06:00') });
});
afterEach(() => {
  Settings.defaultZone = 'system';
  vi.useRealTimers();
});

it.each([
  ['2026-12-31T15:06:00-06:00', 'Today, 3:06 PM'],
  ['2026-12-30T16:07:00-06:00', 'Yesterday, 4:07 PM'],
  ['2026-12-30T09:07:00-06:00', 'Wed, Dec 30, 2026'],
  ['2026-12-23T15:07:00-06:00', 'December 23, 2026'],
  [null, 'Today, 3:07 PM'],
])('formats %s as "%s"', (time, text) => {
  // Formatters may put a narrow space before "PM", so every whitespace character is compared as a
  // normal one.
  expect(getLastUpdateTimeString(time)?.replace(/\s/g, ' ')).toBe(text);
});
