import { compact } from '@core/utils/array-utils.model';
import { isSameDay, msBetweenClocks } from '@core/utils/date-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { MS_IN_DAY } from '@core/utils/time-units.model';
import {
  getShownColumnIds,
  type ReportFilters,
  type ReportPreferences,
} from '@data/reports/preferences/report-preferences.model';
import type { BreakdownPair } from '@data/reports/report.model';
import {
  getPeriodDates,
  isPresetPeriod,
  type ReportPeriod,
} from '@data/reports/report-period.model';
import { findFilter, isTimeColumn, type ReportProfile } from '@data/reports/report-profile.model';
import { datePeriodPresets } from '@ui-kit/date-time/date-period-presets.model';
import { DateTime } from 'luxon';

export type ThresholdKey = 'service-level' | 'effective-duration';

/** Ignores daylight saving changes, so that "Last 30 days" always has 30 days. */
export function getPeriodInDays(period: ReportPeriod, accountCreated: IsoText): number | null {
  const [start, end] = getPeriodDates(period, accountCreated);
  return start && end ? Math.ceil(msBetweenClocks(start, end) / MS_IN_DAY) : null;
}

/** Returns the longest period that the breakdowns allow, in days. Null if there is no limit. */
export function getPeriodLimit(
  { primary, secondary }: BreakdownPair = {},
  limitsInDays: Readonly<Record<string, number>> = {},
): number | null {
  const primaryLimit = primary && limitsInDays[primary];
  const secondaryLimit = secondary && limitsInDays[secondary];
  const limits = compact([primaryLimit, secondaryLimit]);
  return limits.length > 0 ? Math.min(...limits) : null;
}

/** Returns whether the report has a refresh button. */
export function isRefreshable(period: ReportPeriod, lastUpdate: IsoText | null): boolean {
  if (!lastUpdate) return false;
  if (isPresetPeriod(period)) return !!datePeriodPresets.get(period.id)?.refreshable;
  return period.isFullDay && isSameDay(lastUpdate, DateTime.now().toISO());
}

export const hasTimeBreakdown = (
  { primary, secondary }: BreakdownPair,
  { reportStructure }: ReportProfile,
): boolean =>
  reportStructure.groups.some(({ columns }) =>
    columns.some((column) => isTimeColumn(column) && [primary, secondary].includes(column.id)),
  );

/** Changes the breakdowns. If none of them is a time breakdown, hides the columns that need one. */
export function changeBreakdowns(
  breakdowns: BreakdownPair,
  preferences: ReportPreferences,
  profile: ReportProfile,
): Partial<ReportPreferences> {
  if (hasTimeBreakdown(breakdowns, profile)) return { breakdowns };
  const shownIds = getShownColumnIds(preferences, profile);
  const remainingColumns = profile.reportStructure.columns.filter(
    (column) => shownIds.includes(column.id) && !isTimeColumn(column),
  );
  return { breakdowns, shownColumns: remainingColumns.map(({ id }) => id) };
}

/**
 * Returns the filters with a new threshold. Removes a threshold that equals the report's default,
 * so that later changes to the default take effect.
 */
export function changeThreshold(
  key: ThresholdKey,
  threshold: number,
  { [key]: _previousThreshold, ...otherFilters }: ReportFilters,
  profile: ReportProfile,
): ReportFilters {
  const defaultThreshold = findFilter(profile, key)?.options?.defaultValue;
  return threshold === defaultThreshold ? otherFilters : { ...otherFilters, [key]: threshold };
}
