/*
 * Checks the rules behind the header's controls: the length and limit of a period, when a report
 * can be refreshed, and what changing a breakdown or threshold does to the preferences. The column
 * and threshold cases run against the shipped 'call-volume' profile, so their expected values
 * depend on its columns and its default threshold.
 */
import { DefaultPreferencesFactory } from '@data/reports/preferences/default-preferences.model';
import type { ReportPeriod } from '@data/reports/report-period.model';
import { getDefaultColumnIds } from '@data/reports/report-profile.model';
import { getShippedProfile } from '@data/reports/testing/shipped-profiles';
import {
  changeBreakdowns,
  changeThreshold,
  getPeriodInDays,
  getPeriodLimit,
  isRefreshable,
} from './report-header.model';

const timezoneId = 'America/Chicago';
const created = '2024-02-22T15:30:00.000Z';
const volume = getShippedProfile('call-volume');
const preferences = DefaultPreferencesFactory({ profile: volume, userTimeZone: timezoneId });

describe('the period', () => {
  beforeEach(() => vi.useFakeTimers({ now: Date.parse('2026-11-11T16:20:00Z') }));
  afterEach(() => void vi.useRealTimers());

  // Daylight saving time ended in Chicago on November 1, 2026, inside this period. Elapsed time
  // would be almost 30 days and one hour, which rounds up to 31. Comparing clock times gives 30.
  it('counts thirty days even if one of them had 25 hours', () => {
    expect(getPeriodInDays({ id: '30days', timezoneId }, created)).toBe(30);
  });

  const custom: ReportPeriod = {
    startDate: '2026-11-10T00:00:00.000-06:00',
    endDate: '2026-11-11T23:59:59.999-06:00',
    isFullDay: true,
    timezoneId,
  };
  // A preset follows its own `refreshable` setting. Custom dates need whole days and data loaded
  // today, which is November 11 here. Without a load time, the answer is false for both.
  it.each<[string, ReportPeriod, string | null, boolean]>([
    ['an open preset', { id: 'today', timezoneId }, '2026-11-11T15:00:00Z', true],
    ['a report without an answer', { id: 'today', timezoneId }, null, false],
    ['yesterday', { id: 'yesterday', timezoneId }, '2026-11-11T15:00:00Z', false],
    ['whole days', custom, '2026-11-11T15:00:00Z', true],
    ['an answer of the day before', custom, '2026-11-10T15:00:00Z', false],
    ['hours', { ...custom, isFullDay: false }, '2026-11-11T15:00:00Z', false],
  ])('decides whether %s can be refreshed', (_, period, lastUpdate, expected) => {
    expect(isRefreshable(period, lastUpdate)).toBe(expected);
  });

  it('is limited by the strictest breakdown', () => {
    const limits = { hour: 30, day: 90 };
    expect(getPeriodLimit({ primary: 'day', secondary: 'hour' }, limits)).toBe(30);
    // 'employee' has no entry in the limits, so nothing restricts the period.
    expect(getPeriodLimit({ primary: 'employee' }, limits)).toBeNull();
  });
});

it('hides columns that compare periods when the last time breakdown is removed', () => {
  // The order differs from the profile's on purpose. The expected result lists 'inbound' first,
  // because the columns are filtered from the profile and not from this list.
  const shownColumns = ['outbound', 'inbound-dynamic', 'inbound'];
  const change = (primary: string) =>
    changeBreakdowns({ primary }, { ...preferences, shownColumns }, volume);
  // With a time breakdown, `shownColumns` is absent, so merging the change leaves the user's
  // columns alone.
  expect(change('day')).toEqual({ breakdowns: { primary: 'day' } });
  expect(change('campaign')).toEqual({
    breakdowns: { primary: 'campaign' },
    shownColumns: ['inbound', 'outbound'],
  });
  // Starting from untouched preferences, removing all breakdowns leaves the report's default
  // columns.
  expect(changeBreakdowns({}, preferences, volume).shownColumns).toEqual(
    getDefaultColumnIds(volume),
  );
});

it('stores a threshold only if it differs from the default', () => {
  const filters = { media: true, 'service-level': 45 };
  expect(changeThreshold('service-level', 60, filters, volume)).toEqual({
    media: true,
    'service-level': 60,
  });
  // The profile's default is 20, so the stored 45 is removed rather than replaced by 20.
  expect(changeThreshold('service-level', 20, filters, volume)).toEqual({ media: true });
});
