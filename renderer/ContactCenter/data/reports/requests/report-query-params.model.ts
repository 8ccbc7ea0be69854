import { deepEqual } from '@core/utils/object-utils.model';
import type { ReportFilters, ReportPreferences } from '../preferences/report-preferences.model';
import type { BreakdownPair, ReportPageParams } from '../report.model';
import type { ReportPeriod } from '../report-period.model';
import type { ReportProfile } from '../report-profile.model';
import type { ReportSearch } from '../report-search.model';
import type { ReportSorting } from '../report-sorting.model';
import { getShownColumnIds } from '../preferences/report-preferences.model';

/**
 * Everything that determines the content of a report. Analyses ignore `search`, logs ignore
 * `breakdowns`.
 */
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
/** A request for one page of a report. */
export type ReportQueryParams = ReportRequest & { readonly pageParams: ReportPageParams };

/**
 * Removes the search type if the user hasn't searched for anything. `target` can also be an empty
 * list: then the user has searched for a client, but no client matches.
 */
const toSentSearch = ({ type, target }: ReportSearch): ReportSearch =>
  Array.isArray(target) || target ? { type, target } : { type: null, target: '' };

export function toReportRequest(
  preferences: ReportPreferences,
  profile: ReportProfile,
): ReportRequest {
  const { filters, period, search, sorting, breakdowns } = preferences;
  const existingColumnIds = new Set(profile.reportStructure.columns.map(({ id }) => id));
  const columns = getShownColumnIds(preferences, profile).filter((id) => existingColumnIds.has(id));
  return { profile, filters, period, search: toSentSearch(search), sorting, breakdowns, columns };
}

const isSame = <Request extends ReportRequest>(
  left: Request,
  right: Request,
  keys: readonly (keyof Request)[],
): boolean =>
  left.profile.id === right.profile.id && keys.every((key) => deepEqual(left[key], right[key]));

const listKeys = ['columns', 'sorting', 'filters', 'period', 'search'] as const;

/** Whether the requests have the same columns, sorting, filters, period and search. */
export const asksForSameEntries = (left: ReportRequest, right: ReportRequest): boolean =>
  isSame(left, right, listKeys);

/** Whether the requests differ only in their page, so that the total number of rows is the same. */
export const isSameAmount = (left: ReportRequest, right: ReportRequest): boolean =>
  isSame(left, right, [...listKeys, 'breakdowns']);

export const isSamePage = (left: ReportQueryParams, right: ReportQueryParams): boolean =>
  isSame(left, right, [...listKeys, 'breakdowns', 'pageParams']);
