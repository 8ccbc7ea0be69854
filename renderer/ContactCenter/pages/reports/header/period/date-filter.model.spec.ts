/*
 * Checks how report periods are described, compared with the default and built from the date
 * picker's values. The clock is frozen for each test, because presets such as 'today' depend on
 * the current time. The cases use a Sydney period, where the date is already one day ahead of UTC,
 * so a result computed in the wrong zone shows up as a wrong day.
 */
import type { ReportPeriod } from '@data/reports/report-period.model';
import { describePeriod, hasDefaultDates, toPeriod } from './date-filter.model';

const created = '2024-02-22T15:30:00.000Z';
const timezoneId = 'Australia/Sydney';
// In Sydney, it is already Thursday, November 12.
beforeEach(() => vi.useFakeTimers({ now: Date.parse('2026-11-11T16:20:00Z') }));
afterEach(() => void vi.useRealTimers());

/**
 * Milliseconds are appended to the start only. The end brings its own, so that a case can end on
 * an exact minute or on the last millisecond of one.
 */
const custom = (start: string, end: string, isFullDay = false): ReportPeriod => ({
  startDate: `2026-11-${start}.000+11:00`,
  endDate: `2026-11-${end}+11:00`,
  isFullDay,
  timezoneId,
});

// Presets and full days show dates only. Otherwise the time is added, and an end in the same
// minute as the start is dropped: 09:15:00.000 to 09:15:59.999 reads as just 09:15 AM. The same
// clock time on another day is kept.
it.each<[string, ReportPeriod]>([
  ['Nov 12, 2026', { id: 'today', timezoneId }],
  ['Nov 6, 2026 – Nov 12, 2026', { id: '7days', timezoneId }],
  ['Nov 3, 2026', custom('03T00:00:00', '03T23:59:59.999', true)],
  ['Nov 3, 2026 – Nov 4, 2026', custom('03T00:00:00', '04T23:59:59.999', true)],
  ['Nov 3, 2026, 09:15 AM – 05:30 PM', custom('03T09:15:00', '03T17:30:00.000')],
  ['Nov 3, 2026, 09:15 AM', custom('03T09:15:00', '03T09:15:59.999')],
  ['Nov 3, 2026, 09:15 AM – Nov 4, 2026, 09:15 AM', custom('03T09:15:00', '04T09:15:00.000')],
])('shows "%s"', (expected, period) => {
  expect(describePeriod(period, created)).toBe(expected);
});

// In Chicago it is still November 11, so the default's own week would end a day earlier. It
// matches November 6 to 12 only because `hasDefaultDates` moves the default to the zone of the
// compared period first.
it('recognizes the days of the default period in any time zone, as a preset or as dates', () => {
  const defaultPeriod: ReportPeriod = { id: '7days', timezoneId: 'America/Chicago' };
  const isDefault = (period: ReportPeriod) => hasDefaultDates(period, defaultPeriod, created);
  expect(isDefault({ id: '7days', timezoneId })).toBe(true);
  expect(isDefault(custom('06T00:00:00', '12T23:59:59.999', true))).toBe(true);
  expect(isDefault({ id: 'today', timezoneId })).toBe(false);
});

it('stores a preset by its id, and nothing without dates', () => {
  const dates = ['2026-11-12T00:00:00.000+11:00', '2026-11-12T23:59:59.999+11:00'];
  const selection = { dates, fullDay: true, timezoneId, periodId: null };
  expect(toPeriod({ ...selection, periodId: 'today' })).toEqual({ id: 'today', timezoneId });
  expect(toPeriod(selection)).toEqual(custom('12T00:00:00', '12T23:59:59.999', true));
  // Destructuring an empty array leaves both dates undefined, which gives null.
  expect(toPeriod({ ...selection, dates: [] })).toBeNull();
});
