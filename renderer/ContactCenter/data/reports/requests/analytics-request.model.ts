/*
 * Turns a report request into the body for the statistics service. The breakdowns and the
 * requested columns are looked up in the profile, and their column requests supply the shown
 * aliases, the grouping and the SQL work columns. The ordering must be built before the work
 * columns, because its aliases fill the `$ORDERBY$` placeholder in them. If a work column comes as
 * a pair, the body holds one query for details and one for totals, otherwise a single query.
 */
import { keyBy, unique } from '@core/utils/array-utils.model';
import { clampToNow } from '@core/utils/date-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { objectEntries } from '@core/utils/object-utils.model';
import { isDefined } from '@core/utils/value-utils.model';
import type {
  CommunicationRequestState,
  RequestOrigin,
} from '../../communications/communication-request.model';
import { EMPTY_GUID, GENERAL_VOICEMAIL_BOX_ID } from '../../interactions/request.model';
import type { ReportFilters } from '../preferences/report-preferences.model';
import { getPeriodDates, type ReportPeriod } from '../report-period.model';
import {
  findFilter,
  type ReportColumn,
  type ReportColumnRequest,
  type ReportProfile,
  type WorkColumn,
  type WorkColumnPair,
} from '../report-profile.model';
import { buildOrdering, type Ordering } from './analytics-ordering.model';
import type { ReportRequest } from './report-query-params.model';
import { translate } from './translate.model';
import { isPair, pickWorkColumns } from './work-columns.model';

/**
 * Only these two parts belong to a query. The filters, the shown columns and the ordering stand
 * next to the queries and are given once.
 */
type SubQuery = { workColumns: readonly WorkColumn[]; groupBy: readonly string[] };

/**
 * The body of a request to the statistics service. Two breakdowns need separate queries for details
 * and totals.
 */
export type AnalyticsReportRequest = {
  filters: Record<string, unknown>;
  showColumns: readonly string[];
  orderBy: readonly string[];
  /**
   * Runs parallel to `orderBy`: each direction belongs to the alias at the same index.
   */
  sortDirection: readonly string[];
} & (SubQuery | { breakdowns: [details: SubQuery, totals: SubQuery] });

/**
 * Partial, because some request states can't be used as a filter here. A state without an entry,
 * such as `scheduled`, makes the request fail instead of being ignored.
 */
const results: Partial<Record<CommunicationRequestState, string>> = {
  connected: 'Connected',
  dropped: 'Dropped',
  missed: 'Missed',
  noAnswer: 'NoAnswer',
  voiceMail: 'VoiceMail',
};
const origins: Record<RequestOrigin, string> = {
  callback: 'Callback',
  inbound: 'Incoming',
  internal: 'Internal',
  outbound: 'Outgoing',
  outcamp: 'Outcamp',
};

/**
 * A key that is optional in `ReportFilters` is optional here too, so the compiler doesn't demand a
 * mapper for a new filter. `mapFilters` finds a missing one only at run time.
 */
type FilterMappers = {
  [Key in keyof ReportFilters]: (value: NonNullable<ReportFilters[Key]>) => object;
};
const filterMappers: FilterMappers = {
  campaigns: (campaignIds) => ({ campaignIds }),
  results: (states) => ({ results: translate(states, results, 'result') }),
  directions: (directions) => ({ origins: translate(directions, origins, 'origin') }),
  'business-number': (businessNumbers) => ({ businessNumbers }),
  // Calls without an employee and the general voicemail box are sent as special ids in the same
  // list. With the guid `ann` and both options set, the service gets three ids.
  employee: ({ guids, noEmployee, gvm }) => ({
    employeeIds: [
      ...guids,
      ...(noEmployee ? [EMPTY_GUID] : []),
      ...(gvm ? [GENERAL_VOICEMAIL_BOX_ID] : []),
    ],
  }),
  workgroups: ({ guids }) => ({ workgroupIds: guids }),
  'effective-duration': (effectiveDurationSec) => ({ effectiveDurationSec }),
  'service-level': (serviceLevelSec) => ({ serviceLevelSec }),
};

function mapFilters(filters: ReportFilters): object {
  const requestFilters = {};
  for (const [key, value] of objectEntries(filters)) {
    // The loop loses the link between a key and the type of its value, hence the cast.
    const mapFilter = filterMappers[key] as ((value: unknown) => object) | undefined;
    // Checked before the value, so an unknown key throws even if its value is undefined.
    if (!mapFilter) throw new Error(`[mapFilters]: unknown key ${key}`);
    // An undefined value adds no field to the request.
    if (value !== undefined) Object.assign(requestFilters, mapFilter(value));
  }
  return requestFilters;
}

/**
 * The service needs a value for each threshold, but the user's filters contain only the changed
 * thresholds.
 */
const getDefaultThresholds = (profile: ReportProfile): ReportFilters => ({
  'effective-duration': findFilter(profile, 'effective-duration')?.options?.defaultValue,
  'service-level': findFilter(profile, 'service-level')?.options?.defaultValue,
});

function mapPeriod(period: ReportPeriod, accountCreated: IsoText) {
  const { timezoneId } = period;
  const [from, to] = getPeriodDates(period, accountCreated);
  // A period without an end keeps it missing. An end in the future is cut to the current time in
  // the period's time zone.
  return { timezoneId, from, to: to && clampToNow(to, timezoneId) };
}

type PlaceholderValues = Readonly<Record<string, string>>;

/** An SQL expression with the same value in all rows. Grouping or sorting by it has no effect. */
const SAME_IN_ALL_ROWS = 'TRUE';

/** Returns the texts that replace the placeholders in work columns. */
function getPlaceholderValues(
  breakdowns: readonly ReportColumn[],
  ordering: Ordering,
  showColumns: readonly string[],
): PlaceholderValues {
  // Columns with another `groupType` don't count. If the first column is one of them, the next
  // real breakdown fills `$PRIMARY_BREAKDOWN$`.
  const chosenBreakdowns = breakdowns.filter(({ groupType }) => groupType === 'breakdown');
  const primaryBreakdown = chosenBreakdowns[0];
  const timeBreakdown = chosenBreakdowns.find(({ breakdownType }) => breakdownType === 'time');
  // For example `EmployeeLastName, EmployeeFirstName, DayInt`, without directions. An empty
  // ordering gives an empty text, so the `||` chain below moves on to the first shown alias.
  const sortedAliases = [...ordering.keys()].join(', ');
  return {
    $PRIMARY_BREAKDOWN$: primaryBreakdown?.request?.groupBy?.[0] ?? SAME_IN_ALL_ROWS,
    $TIME_BREAKDOWN$: timeBreakdown?.request?.groupBy?.[0] ?? SAME_IN_ALL_ROWS,
    $ORDERBY$: sortedAliases || showColumns[0] || SAME_IN_ALL_ROWS,
  };
}

/**
 * The replacement is a function, so a `$` in a value isn't read as a replacement pattern.
 */
const fillPlaceholders = (workColumn: WorkColumn, values: PlaceholderValues): WorkColumn =>
  workColumn.replace(
    /\$(PRIMARY_BREAKDOWN|TIME_BREAKDOWN|ORDERBY)\$/g,
    (placeholder) => values[placeholder] ?? placeholder,
  );

function buildSubQueries(
  columnRequests: readonly ReportColumnRequest[],
  breakdowns: readonly ReportColumn[],
  placeholderValues: PlaceholderValues,
): SubQuery | { breakdowns: [details: SubQuery, totals: SubQuery] } {
  // Both queries group by the same aliases. The totals query gets its totals from work columns
  // that are NULL for the secondary breakdown, such as `DayInt: NULL`.
  const groupBy = unique(columnRequests.flatMap((columnRequest) => columnRequest.groupBy ?? []));
  const workColumns = columnRequests.map((request) => pickWorkColumns(request, breakdowns));
  // Columns that aren't pairs are the same in both queries. `pickFromPair` chooses a side only for
  // the pairs.
  const createSubQuery = (pickFromPair: (pair: WorkColumnPair) => readonly WorkColumn[]) => {
    const queryColumns = workColumns.flatMap((columns) =>
      isPair(columns) ? pickFromPair(columns) : columns,
    );
    const filledColumns = queryColumns.map((column) => fillPlaceholders(column, placeholderValues));
    // Several columns can need the same work column. Duplicates are removed after the placeholders
    // are filled, so texts that become equal only then are merged as well.
    return { workColumns: unique(filledColumns), groupBy };
  };
  const detailsQuery = createSubQuery(([details]) => details);
  const needsTotalsQuery = workColumns.some(isPair);
  // Without pairs, both queries would be identical, so one is enough.
  if (!needsTotalsQuery) return detailsQuery;
  const totalsQuery = createSubQuery(([, totals]) => totals);
  return { breakdowns: [detailsQuery, totalsQuery] };
}

export function buildAnalyticsReportRequest(
  request: ReportRequest,
  accountCreated: IsoText,
  { forExport = false } = {},
): AnalyticsReportRequest {
  const { profile, filters, period, sorting } = request;
  const columnsById = keyBy(profile.reportStructure.columns, ({ id }) => id);
  // Drops ids that the profile doesn't contain, as well as missing breakdowns. The result keeps
  // the order of the ids and can be empty.
  const findColumns = (ids: readonly (string | undefined)[]) =>
    ids.map((id) => columnsById.get(id ?? '')).filter(isDefined);
  const breakdowns = findColumns([request.breakdowns?.primary, request.breakdowns?.secondary]);
  // The breakdowns come first because the order of the columns sets the sort priority: rows are
  // sorted by breakdown before any other column. It also puts their aliases first in
  // `showColumns`.
  const columns = [...breakdowns, ...findColumns(request.columns)];
  const columnRequests = columns.map((column) => column.request).filter(isDefined);

  const ordering = buildOrdering(columns, breakdowns, sorting);
  // In an export, a column without `showExportColumns` adds nothing to the file. Aliases that
  // several columns share are requested once.
  const showColumns = unique(
    columnRequests.flatMap((columnRequest) =>
      forExport ? (columnRequest.showExportColumns ?? []) : columnRequest.showColumns,
    ),
  );
  const placeholderValues = getPlaceholderValues(breakdowns, ordering, showColumns);
  // The user's filters are spread after the default thresholds and override them. The dates come
  // last.
  return {
    filters: {
      ...mapFilters({ ...getDefaultThresholds(profile), ...filters }),
      ...mapPeriod(period, accountCreated),
    },
    ...buildSubQueries(columnRequests, breakdowns, placeholderValues),
    showColumns,
    orderBy: [...ordering.keys()],
    sortDirection: [...ordering.values()],
  };
}
