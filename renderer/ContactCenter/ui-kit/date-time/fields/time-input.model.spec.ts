/*
 * Checks the conversion between the 12-hour fields and the 24-hour text without rendering
 * anything. The cases cover correction on blur, limits and time zones, and the last one changes
 * the global clock and Luxon zone, so it must restore both.
 */
import { Settings } from 'luxon';
import { composeTime, correctTime, toClockTime } from './time-input.model';

// The empty hour is NaN and falls back to 14 from the previous time, which gives 2 PM.
it.each([
  ['00', { hour: 12, meridiem: 'AM' }],
  ['07', { hour: 7 }],
  ['15', { hour: 3, meridiem: 'PM' }],
  ['24', { hour: 12, meridiem: 'AM' }],
  ['93', { hour: 11, meridiem: 'PM' }],
  ['-3', { hour: 12, meridiem: 'AM' }],
  ['', { hour: 2, meridiem: 'PM' }],
])('corrects the hour "%s" to %o', (typed, expected) =>
  expect(correctTime('hour', Number.parseInt(typed, 10), '14:05:00')).toEqual(expected),
);

it('throws when the user leaves an empty field that had no previous value', () => {
  expect(() => correctTime('hour', NaN, null)).toThrow('[ControlHour]: Hour is NaN');
  expect(() => correctTime('minute', NaN, null)).toThrow('[ControlMinute]: Minute is NaN');
});

// 11:30 PM is 1410 minutes, above the 1215 of 20:15, so the limit is returned.
it.each([
  [12, 'AM', '00:30:00'],
  [12, 'PM', '12:30:00'],
  [8, 'AM', '08:30:00'],
  [11, 'PM', '20:15:00'],
  [NaN, 'PM', null],
] as const)('writes %s:30 %s as %s', (hour, meridiem, expected) => {
  // Only the local time of a limit counts, not its date or offset.
  const bounds = { min: null, max: '2020-01-01T20:15:59.999+09:00' };
  expect(composeTime({ hour, minute: 30, meridiem }, bounds)).toBe(expected);
});

it('reads 02:30 even on the day on which the clock skips that time', () => {
  // A time without a date takes today's date, so today must be the day of the skipped hour.
  vi.useFakeTimers({ now: new Date('2026-03-08T12:00:00-04:00') });
  Settings.defaultZone = 'America/New_York';
  expect(toClockTime('02:30:00')).toEqual({ hour: 2, minute: 30, meridiem: 'AM' });
  Settings.defaultZone = 'system';
  vi.useRealTimers();
});
