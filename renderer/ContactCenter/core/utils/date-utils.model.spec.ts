/*
 * Checks the date helpers against a clock frozen at a moment when New York and UTC are on
 * different days, so that reading a date in the wrong zone changes the result. The hooks set the
 * fake clock and Luxon's default zone before each test and undo both afterwards. One test moves
 * the clock itself, so the order of its steps matters.
 */
import { DateTime, Settings } from 'luxon';
import {
  addTimeUnits,
  clampToNow,
  combineDateAndTime,
  countWeekdays,
  daysBetween,
  formatDateTimeLong,
  formatQuarter,
  getDatePeriod,
  isSameDay,
  isToday,
  msBetween,
} from './date-utils.model';

// In New York, where the user lives, it is Thursday the 5th. In London, it is already the 6th.
const now = '2026-03-06T03:00:00.000Z';

beforeEach(() => {
  // Luxon reads the current time from `Date`, so this also fixes `DateTime.now()`.
  vi.useFakeTimers({ now: new Date(now) });
  Settings.defaultZone = 'America/New_York';
});
afterEach(() => {
  vi.useRealTimers();
  // The default zone is global to Luxon and would otherwise stay set after the test.
  Settings.defaultZone = 'system';
});

// New York is at UTC-5 here, so today begins at 05:00Z. The day a week earlier, February 26, ends
// just before 05:00Z on the 27th, which is the limit between "last7Days" and "thisYear".
it.each([
  ['2026-03-05T05:00:00Z', 'today'],
  ['2026-03-05T04:59:59Z', 'last7Days'],
  ['2026-02-27T05:00:00Z', 'last7Days'],
  ['2026-02-27T04:00:00Z', 'thisYear'],
  ['2025-05-01T00:00:00Z', 'thisYear'],
  ['2025-03-06T04:00:00Z', 'moreThanAYearAgo'],
  ['not a date', undefined],
])("finds the period of %s in the user's time zone: %s", (date, period) =>
  expect(getDatePeriod(new Date(date))).toBe(period),
);

it("compares days in the user's time zone, but uses the date's own time zone for today", () => {
  // In New York, these are 22:00 and 07:00 on March 5. The second date in the next check is
  // midnight, when the 6th begins.
  expect(isSameDay(now, '2026-03-05T12:00:00Z')).toBe(true);
  expect(isSameDay(now, '2026-03-06T05:00:00Z')).toBe(false);
  expect(() => isSameDay(now)).toThrow('At least two dates are required');
  // At offset zero, today is already the 6th. At -05:00 it is still the 5th, so the same clock
  // time there is tomorrow.
  expect(isToday('2026-03-06T23:00:00+00:00')).toBe(true);
  expect(isToday('2026-03-06T23:00:00-05:00')).toBe(false);
});

// Friday to Monday makes four days, fewer than a week, so they are checked one by one. The longest
// period has 521,722 full weeks, which are multiplied, and five remaining days.
it.each([
  ['the weekend between Friday and Monday', '2026-03-06', '2026-03-09', [0, 6], 2],
  ['the same days in reverse order', '2026-03-09', '2026-03-06', [0, 6], 2],
  ['a single day', '2026-03-06T10:00', '2026-03-06T09:00', [5], 1],
  [
    'the Fridays of three weeks in which daylight saving time begins',
    '2026-03-01',
    '2026-03-21',
    [5],
    3,
  ],
  ['the days of a very long period', '0001-01-01', '9999-12-31', [0, 1, 2, 3, 4, 5, 6], 3_652_059],
  ['no days without a second date', '2026-03-06', '', [5], 0],
])('counts %s', (_, from, to, days, count) => {
  // Turns weekday numbers into flags: [0, 6] sets only the first and the last, Sunday and
  // Saturday.
  const mask = Array.from({ length: 7 }, (_, day) => days.includes(day));
  expect(countWeekdays(from, to, mask)).toBe(count);
});

it('counts a partial day as a whole one', () => {
  expect(daysBetween('2026-03-01T00:00:00Z', '2026-03-02T01:00:00Z')).toBe(2);
  expect(daysBetween('2026-03-01', undefined)).toBe(0);
});

it("formats a date and time in the user's time zone or in its own", () => {
  const format = (keepZone: boolean) =>
    formatDateTimeLong('2024-01-05T09:07:03+02:00', 'en-US', keepZone).replace(/\s/g, ' ');
  expect(format(true)).toBe('Jan 5, 2024, 09:07:03 AM');
  // 09:07 at +02:00 is 07:07 in UTC and 02:07 in New York.
  expect(format(false)).toBe('Jan 5, 2024, 02:07:03 AM');
  expect(() => formatDateTimeLong('soon')).toThrow('invalid date string: "soon"');
});

it('formats a quarter with its months', () => {
  // In New York, this is still 23:00 on March 31, hence the first quarter.
  expect(formatQuarter('2026-04-01T03:00:00Z')).toBe('Q1: Jan – Mar, 2026');
  expect(formatQuarter(DateTime.utc(2025, 12, 31))).toBe('Q4: Oct – Dec, 2025');
  expect(() => formatQuarter('soon')).toThrow('invalide date string: soon');
});

it('adds time units, combines a date with a time, and replaces future dates with now', () => {
  expect(addTimeUnits(now, 'hours', -3)).toBe('2026-03-06T00:00:00.000Z');
  // The day and the offset come from the first text. The offset of the second is ignored, so
  // 17:30:15 isn't converted.
  expect(combineDateAndTime('2026-03-06T01:00:00.000+02:00', '2020-01-01T17:30:15-05:00')).toBe(
    '2026-03-06T17:30:15.000+02:00',
  );
  // A time without a day is read as a time of today, so the clock must be on this day to show that
  // 02:30 doesn't move to 03:30.
  vi.setSystemTime('2026-03-08T12:00:00-04:00'); // On this day, there is no 2:30 AM in New York.
  expect(combineDateAndTime('2026-03-06T01:00:00.000-05:00', '02:30:00')).toBe(
    '2026-03-06T02:30:00.000-05:00',
  );
  vi.setSystemTime(now);
  // Noon is after the current 03:00 in UTC and is replaced. An earlier time comes back exactly as
  // written, without an offset.
  expect(clampToNow('2026-03-06T12:00:00', 'UTC')).toBe(now);
  expect(clampToNow('2026-03-06T01:00:00', 'UTC')).toBe('2026-03-06T01:00:00');
});

it('throws for an invalid date', () => {
  expect(() => msBetween(now, 'soon')).toThrow('Invalid date(s) provided');
  expect(() => addTimeUnits('soon', 'days', 1)).toThrow('Invalid date provided');
});
