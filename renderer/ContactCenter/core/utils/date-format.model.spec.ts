/*
 * Tests the formatting of dates given as text, `Date` or Luxon objects, with explicit time zones
 * and with Luxon's default zone. Null or invalid input must give an empty text instead of an
 * error.
 */
import { DateTime, Settings } from 'luxon';
import { formatExactTime, formatUserDate, formatUserTime } from './date-format.model';

it.each([
  ['formats a text in the given time zone', '2026-03-01T14:30:00+02:00', false, '12:30'],
  ['keeps the local time of a text', '2026-03-01T14:30:00+02:00', true, '14:30'],
  ['formats a date', new Date('2026-03-01T14:30:00Z'), false, '14:30'],
  ['formats a Luxon date', DateTime.fromISO('2026-03-01T14:30:00Z'), false, '14:30'],
  ['returns an empty text for null', null, false, ''],
  ['returns an empty text for an invalid date', 'soon', false, ''],
])('%s', (_, value, keepLocalTime, text) => {
  expect(formatUserDate(value, 'HH:mm', 'UTC', keepLocalTime)).toBe(text);
});

// The expected text comes from `formatUserDate`, so the two functions must agree on each input,
// including a text without an offset and an invalid one.
it.each(['2026-03-01T22:05:09Z', '2026-03-01T22:05:09', new Date('2026-03-01T22:05:09Z'), 'soon'])(
  'formats the exact time of %s in the same way as `formatUserDate`',
  (value) => {
    const text = formatUserDate(value, 'MMM d, yyyy, hh:mm:ss a', 'America/Chicago');
    expect(formatExactTime(value, 'America/Chicago')).toBe(text);
  },
);

it('uses a short date format by default', () => {
  const date = DateTime.fromISO('2026-03-01T14:30:00Z', { locale: 'en-US' });
  expect(formatUserDate(date, undefined, 'UTC')).toBe('3/1/2026');
});

// 06:05 UTC is 00:05 in Chicago and 15:05 in Tokyo. A formatter that kept the first zone would
// fail in the second round.
it("formats the time of day in the user's time zone, also after the zone has changed", () => {
  for (const [zone, text] of [
    ['America/Chicago', '12:05 AM'],
    ['Asia/Tokyo', '03:05 PM'],
  ]) {
    Settings.defaultZone = zone!;
    expect(formatUserTime('2026-03-01T06:05:00Z')).toBe(text);
  }
  // The default zone is global to Luxon, so it would otherwise affect later code.
  Settings.defaultZone = 'system';
  expect(formatUserTime('soon')).toBe('');
});
