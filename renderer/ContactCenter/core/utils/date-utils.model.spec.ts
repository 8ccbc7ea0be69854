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

// Ten at night on Thursday the 5th in New York, where the user lives; the 6th already in London.
const now = '2026-03-06T03:00:00.000Z';

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(now) });
  Settings.defaultZone = 'America/New_York';
});
afterEach(() => {
  vi.useRealTimers();
  Settings.defaultZone = 'system';
});

it.each([
  ['2026-03-05T05:00:00Z', 'today'],
  ['2026-03-05T04:59:59Z', 'last7Days'],
  ['2026-02-27T05:00:00Z', 'last7Days'],
  ['2026-02-27T04:00:00Z', 'thisYear'],
  ['2025-05-01T00:00:00Z', 'thisYear'],
  ['2025-03-06T04:00:00Z', 'moreThanAYearAgo'],
  ['not a date', undefined],
])("places %s in the user's calendar: %s", (date, period) =>
  expect(getDatePeriod(new Date(date))).toBe(period),
);

it("compares days in the user's zone, and today in the date's own", () => {
  expect(isSameDay(now, '2026-03-05T12:00:00Z')).toBe(true);
  expect(isSameDay(now, '2026-03-06T05:00:00Z')).toBe(false);
  expect(() => isSameDay(now)).toThrow('At least two dates are required');
  expect(isToday('2026-03-06T23:00:00+00:00')).toBe(true);
  expect(isToday('2026-03-06T23:00:00-05:00')).toBe(false);
});

it.each([
  ['the weekend between Friday and Monday', '2026-03-06', '2026-03-09', [0, 6], 2],
  ['the same in reverse', '2026-03-09', '2026-03-06', [0, 6], 2],
  ['a single day', '2026-03-06T10:00', '2026-03-06T09:00', [5], 1],
  ['Fridays over three weeks and the change of the clock', '2026-03-01', '2026-03-21', [5], 3],
  ['long ranges at once', '0001-01-01', '9999-12-31', [0, 1, 2, 3, 4, 5, 6], 3_652_059],
  ['nothing without a second date', '2026-03-06', '', [5], 0],
])('counts %s', (_, from, to, days, count) => {
  const mask = Array.from({ length: 7 }, (_, day) => days.includes(day));
  expect(countWeekdays(from, to, mask)).toBe(count);
});

it('counts begun days', () => {
  expect(daysBetween('2026-03-01T00:00:00Z', '2026-03-02T01:00:00Z')).toBe(2);
  expect(daysBetween('2026-03-01', undefined)).toBe(0);
});

it('shows a date at length, in the zone asked for', () => {
  const show = (keepZone: boolean) =>
    formatDateTimeLong('2024-01-05T09:07:03+02:00', 'en-US', keepZone).replace(/\s/g, ' ');
  expect(show(true)).toBe('Jan 5, 2024, 09:07:03 AM');
  expect(show(false)).toBe('Jan 5, 2024, 02:07:03 AM');
  expect(() => formatDateTimeLong('soon')).toThrow('invalid date string: "soon"');
});

it('names the quarter', () => {
  expect(formatQuarter('2026-04-01T03:00:00Z')).toBe('Q1: Jan – Mar, 2026');
  expect(formatQuarter(DateTime.utc(2025, 12, 31))).toBe('Q4: Oct – Dec, 2025');
  expect(() => formatQuarter('soon')).toThrow('invalide date string: soon');
});

it('moves dates', () => {
  expect(addTimeUnits(now, 'hours', -3)).toBe('2026-03-06T00:00:00.000Z');
  expect(combineDateAndTime('2026-03-06T01:00:00.000+02:00', '2020-01-01T17:30:15-05:00')).toBe(
    '2026-03-06T17:30:15.000+02:00',
  );
  vi.setSystemTime('2026-03-08T12:00:00-04:00'); // the night without half past two
  expect(combineDateAndTime('2026-03-06T01:00:00.000-05:00', '02:30:00')).toBe(
    '2026-03-06T02:30:00.000-05:00',
  );
  vi.setSystemTime(now);
  expect(clampToNow('2026-03-06T12:00:00', 'UTC')).toBe(now);
  expect(clampToNow('2026-03-06T01:00:00', 'UTC')).toBe('2026-03-06T01:00:00');
});

it('refuses what is no date', () => {
  expect(() => msBetween(now, 'soon')).toThrow('Invalid date(s) provided');
  expect(() => addTimeUnits('soon', 'days', 1)).toThrow('Invalid date provided');
});
