/*
 * Tests how the schedule functions convert days between time zones, limit and count a period's
 * days, and correct business hours. The dates and the current time are fixed values, so the
 * results don't depend on the day of the run.
 */
import { defaultWeekSchedule } from '@data/campaigns/campaign-rules.model';
import { DateTime } from 'luxon';
import {
  countBusinessDays,
  changeBusinessTime,
  getPeriodLimits,
  isDayInPeriod,
  toZone,
  toEndOfDay,
  toStartOfDay,
} from './schedule.model';

const chicago = 'America/Chicago';
/**
 * The calendar day is taken from the text's own offset, here UTC, and then placed in Chicago.
 * '2026-03-02' thus starts at midnight on March 2 in Chicago.
 */
const daysOf = (start: string, end: string) => ({
  start: toStartOfDay(`${start}T12:00:00Z`, chicago),
  end: toEndOfDay(`${end}T12:00:00Z`, chicago),
});

it('keeps the calendar day when the time zone changes', () => {
  const shown = toZone(chicago, '2026-03-10T05:00:00Z');
  expect(toStartOfDay(shown, 'Asia/Tokyo')).toBe('2026-03-10T00:00:00.000+09:00');
  expect(toEndOfDay(shown, 'Asia/Tokyo')).toBe('2026-03-10T23:59:59.999+09:00');
  expect(toStartOfDay(null, chicago)).toBeUndefined();
});

// Each row ends with the weekdays offered, where Sunday is 0, and the number of business days.
// From Friday to Monday the range wraps around Sunday, so 5, 6, 0 and 1 are offered but only two
// count. A single day offers every weekday.
it.each([
  ['from Monday to Wednesday', '2026-03-02', '2026-03-04', [1, 2, 3], 3],
  ['over a weekend', '2026-03-06', '2026-03-09', [0, 1, 5, 6], 2],
  ['of a single day', '2026-03-03', '2026-03-03', [0, 1, 2, 3, 4, 5, 6], 1],
  ['of a whole week', '2026-03-02', '2026-03-08', [0, 1, 2, 3, 4, 5, 6], 5],
])('offers and counts the days of a period %s', (_, start, end, offered, businessDays) => {
  const period = daysOf(start, end);
  const isOffered = (day: number) => isDayInPeriod(day, period, chicago);
  expect([0, 1, 2, 3, 4, 5, 6].filter(isOffered)).toEqual(offered);
  expect(countBusinessDays(period, defaultWeekSchedule)).toBe(businessDays);
});

it('offers no end before the start, and no start after the end', () => {
  const now = DateTime.fromISO('2026-03-01T12:00:00-06:00');
  // The start is later than `now`, so the end's limits are counted from March 10: one day later
  // and three months later.
  const { start, end } = getPeriodLimits(daysOf('2026-03-10', '2026-03-20'), chicago, now);
  expect(start.min).toMatch('2026-03-01');
  expect(start.max).toMatch('2026-03-20');
  expect(end.min).toMatch('2026-03-11');
  expect(end.max).toMatch('2026-06-10');
});

it.each([
  ['start', '18:00:00', { start: '16:59:00', end: '17:00:00' }],
  ['start', '10:00:00', { start: '10:00:00', end: '17:00:00' }],
  ['end', '08:30:00', { start: '09:00:00', end: '09:01:00' }],
] as const)(
  'corrects the %s of the business hours when the user enters %s',
  (field, clock, expected) => {
    // 18:00 is not before 17:00, so the start becomes 16:59, one minute before the end.
    const day = { isEnabled: true, isFullDay: false, start: '09:00:00', end: '17:00:00' };
    expect(changeBusinessTime(day, field, clock)).toMatchObject(expected);
  },
);

it('never corrects a time to one on the next day', () => {
  // One minute after 23:59:00 is midnight, and 00:00:00 would sort before the start. The expected
  // 23:59:59 keeps the end later.
  const day = { isEnabled: true, isFullDay: false, start: '23:59:00', end: '23:59:59' };
  expect(changeBusinessTime(day, 'end', '10:00:00').end).toBe('23:59:59');
});
