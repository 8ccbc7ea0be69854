import { isPlainObject, objectEntries } from '@core/utils/object-utils.model';
import type {
  CommunicationRequestState,
  RequestOrigin,
} from '../../communications/communication-request.model';
import type { UserFilterSelection } from '../../people/user-filter.model';
import type { WorkgroupsSelection } from '../../users-groups/workgroups-selection.model';
import type { SystemDispositionId } from '../../dispositions/disposition.model';
import type { BreakdownPair, ReportFilterKey, ReportMode } from '../report.model';
import type { ReportPeriod } from '../report-period.model';
import { getDefaultColumnIds, type ReportProfile } from '../report-profile.model';
import type { ReportSearch } from '../report-search.model';
import type { ReportSorting } from '../report-sorting.model';

export type MessageType = 'MMS' | 'SMS';

/** The filters that the user has set. */
export type ReportFilters = {
  readonly employee?: UserFilterSelection;
  readonly workgroups?: WorkgroupsSelection;
  readonly directions?: readonly RequestOrigin[];
  readonly results?: readonly CommunicationRequestState[];
  readonly 'business-number'?: readonly string[];
  readonly campaigns?: readonly string[];
  readonly 'agent-dispositions'?: readonly string[];
  readonly 'system-dispositions'?: readonly SystemDispositionId[];
  readonly 'message-type'?: readonly MessageType[];
  /** In seconds. Missing if the user hasn't changed the default value. */
  readonly 'effective-duration'?: number;
  readonly 'service-level'?: number;
  readonly media?: boolean;
};

/** The user's settings for one report. They are stored in the browser. */
export type ReportPreferences = {
  readonly reportProfileId: string;
  /** Missing if the user hasn't changed the default mode. */
  readonly mode?: ReportMode;
  readonly isCompact: boolean;
  readonly filters: ReportFilters;
  readonly period: ReportPeriod;
  readonly sorting: ReportSorting;
  readonly search: ReportSearch;
  /** Missing for the logs, because they have no breakdowns. */
  readonly breakdowns?: BreakdownPair;
  /**
   * The ids of the visible columns, in display order. Missing if the user hasn't changed the
   * default columns.
   */
  readonly shownColumns?: readonly string[];
};

export const getShownColumnIds = (
  { shownColumns }: Pick<ReportPreferences, 'shownColumns'>,
  profile: ReportProfile,
): readonly string[] => shownColumns ?? getDefaultColumnIds(profile);

const isResettable = (profile: ReportProfile, key: ReportFilterKey): boolean =>
  profile.reportStructure.filters.find(({ id }) => id === key)?.resettable !== false;

function isFilterActive(value: unknown): boolean {
  if (Array.isArray(value)) return value.length > 0;
  if (!isPlainObject(value)) return !!value;
  // The filters for employees and workgroups contain guids, and flags such as `noEmployee`.
  const { guids, ...flags } = value;
  return isFilterActive(guids) || Object.values(flags).some(Boolean);
}

/** Counts the active filters that a reset would remove. */
export const countFilters = ({ filters }: ReportPreferences, profile: ReportProfile): number =>
  objectEntries(filters).filter(
    ([key, value]) => isResettable(profile, key) && isFilterActive(value),
  ).length;

/** Returns the filters that a reset keeps. */
export const getResetFilters = (filters: ReportFilters, profile: ReportProfile): ReportFilters =>
  Object.fromEntries(objectEntries(filters).filter(([key]) => !isResettable(profile, key)));
