import { deepEqual } from '@core/utils/object-utils.model';
import type { ReportFilters, ReportPreferences } from '../preferences/report-preferences.model';
import type { BreakdownPair, ReportPageParams } from '../report.model';
import type { ReportPeriod } from '../report-period.model';
import type { ReportProfile } from '../report-profile.model';
import type { ReportSearch } from '../report-search.model';
import type { ReportSorting } from '../report-sorting.model';
import { getShownColumnIds } from '../preferences/report-preferences.model';

/** What a report is asked for. Analyses ignore the search, the logs the breakdowns. */
export type ReportRequest = {
  readonly profile: ReportProfile;
  readonly filters: ReportFilters;
  readonly period: ReportPeriod;
  readonly search: ReportSearch;
  readonly sorting: ReportSorting;
  readonly breakdowns?: BreakdownPair;
  /** The ids of the shown table columns. */
  readonly columns: readonly string[];
};
/** One page of it. */
export type ReportQueryParams = ReportRequest & { readonly pageParams: ReportPageParams };

/** Without a target there is no search, whatever its type. An empty list finds nobody. */
const toSentSearch = ({ type, target }: ReportSearch): ReportSearch =>
  Array.isArray(target) || target ? { type, target } : { type: null, target: '' };

export function toReportRequest(
  preferences: ReportPreferences,
  profile: ReportProfile,
): ReportRequest {
  const { filters, period, search, sorting, breakdowns } = preferences;
  const known = new Set(profile.reportStructure.columns.map(({ id }) => id));
  const columns = getShownColumnIds(preferences, profile).filter((id) => known.has(id));
  return { profile, filters, period, search: toSentSearch(search), sorting, breakdowns, columns };
}

const isSame = <Request extends ReportRequest>(
  left: Request,
  right: Request,
  keys: readonly (keyof Request)[],
): boolean =>
  left.profile.id === right.profile.id && keys.every((key) => deepEqual(left[key], right[key]));

const listKeys = ['columns', 'sorting', 'filters', 'period', 'search'] as const;

/** Returns whether the same entries are asked for, so that their pages fit together. */
export const asksForSameEntries = (left: ReportRequest, right: ReportRequest): boolean =>
  isSame(left, right, listKeys);

/** Returns whether there are as many entries, since breakdowns put them together. */
export const isSameAmount = (left: ReportRequest, right: ReportRequest): boolean =>
  isSame(left, right, [...listKeys, 'breakdowns']);

/** Returns whether one request repeats the other. */
export const isSamePage = (left: ReportQueryParams, right: ReportQueryParams): boolean =>
  isSame(left, right, [...listKeys, 'breakdowns', 'pageParams']);
