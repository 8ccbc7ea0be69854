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
  type ReportProfile,
  type WorkColumn,
} from '../report-profile.model';
import { buildOrdering, type Ordering } from './analytics-ordering.model';
import type { ReportRequest } from './report-query-params.model';
import { translate } from './translate.model';
import { isPair, pickWorkColumns } from './work-columns.model';

type SubQuery = { workColumns: readonly WorkColumn[]; groupBy: readonly string[] };

/**
 * The body of a request to the statistics service. Two breakdowns need separate queries for
 * details and totals.
 */
export type AnalyticsReportRequest = {
  filters: Record<string, unknown>;
  showColumns: readonly string[];
  orderBy: readonly string[];
  sortDirection: readonly string[];
} & (SubQuery | { breakdowns: [details: SubQuery, totals: SubQuery] });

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

type FilterMappers = {
  [Key in keyof ReportFilters]: (value: NonNullable<ReportFilters[Key]>) => object;
};
const filterMappers: FilterMappers = {
  campaigns: (campaignIds) => ({ campaignIds }),
  results: (states) => ({ results: translate(states, results, 'result') }),
  directions: (directions) => ({ origins: translate(directions, origins, 'origin') }),
  'business-number': (businessNumbers) => ({ businessNumbers }),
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
  const members = objectEntries(filters).map(([key, value]) => {
    const map = filterMappers[key] as ((value: unknown) => object) | undefined;
    if (!map) throw new Error(`[mapFilters]: unknown key ${key}`);
    return value === undefined ? {} : map(value);
  });
  return Object.assign({}, ...members);
}

/**
 * The user's filters leave out thresholds that still have their default value, but the service needs a
 * value for each threshold.
 */
const getDefaultThresholds = (profile: ReportProfile): ReportFilters => ({
  'effective-duration': findFilter(profile, 'effective-duration')?.options?.defaultValue,
  'service-level': findFilter(profile, 'service-level')?.options?.defaultValue,
});

function mapPeriod(period: ReportPeriod, accountCreated: IsoText) {
  const { timezoneId } = period;
  const [from, to] = getPeriodDates(period, accountCreated);
  return { timezoneId, from, to: to && clampToNow(to, timezoneId) };
}

/**
 * Returns a function that fills the user's breakdowns and sorting into a work column's
 * placeholders.
 */
function createPlaceholderFiller(
  breakdowns: readonly ReportColumn[],
  ordering: Ordering,
  [firstColumn]: readonly string[],
) {
  const getKey = (column: ReportColumn | undefined) => column?.request?.groupBy?.[0] ?? 'TRUE';
  const chosenBreakdowns = breakdowns.filter(({ groupType }) => groupType === 'breakdown');
  const values: Record<string, string> = {
    $PRIMARY_BREAKDOWN$: getKey(chosenBreakdowns[0]),
    $TIME_BREAKDOWN$: getKey(
      chosenBreakdowns.find(({ breakdownType }) => breakdownType === 'time'),
    ),
    $ORDERBY$: [...ordering.keys()].join(', ') || firstColumn || 'TRUE',
  };
  return (workColumn: WorkColumn): WorkColumn =>
    workColumn.replace(
      /\$(PRIMARY_BREAKDOWN|TIME_BREAKDOWN|ORDERBY)\$/g,
      (placeholder) => values[placeholder] ?? placeholder,
    );
}

export function buildAnalyticsReportRequest(
  { profile, filters, period, sorting, breakdowns: pair, columns: columnIds }: ReportRequest,
  accountCreated: IsoText,
  { forExport = false } = {},
): AnalyticsReportRequest {
  const columnsById = keyBy(profile.reportStructure.columns, ({ id }) => id);
  const findColumns = (ids: readonly (string | undefined)[]) =>
    ids.map((id) => columnsById.get(id ?? '')).filter(isDefined);
  const breakdowns = findColumns([pair?.primary, pair?.secondary]);
  const columns = [...breakdowns, ...findColumns(columnIds)];
  const requests = columns.map(({ request }) => request).filter(isDefined);

  const ordering = buildOrdering(columns, breakdowns, sorting);
  const showColumns = unique(
    requests.flatMap((request) =>
      forExport ? (request.showExportColumns ?? []) : request.showColumns,
    ),
  );
  const fillPlaceholders = createPlaceholderFiller(breakdowns, ordering, showColumns);
  const workColumns = requests.map((request) => pickWorkColumns(request, breakdowns));
  const groupBy = unique(requests.flatMap((request) => request.groupBy ?? []));
  const toSubQuery = (rank: 0 | 1): SubQuery => ({
    workColumns: unique(
      workColumns.flatMap((value) => (isPair(value) ? value[rank] : value)).map(fillPlaceholders),
    ),
    groupBy,
  });
  return {
    filters: {
      ...mapFilters({ ...getDefaultThresholds(profile), ...filters }),
      ...mapPeriod(period, accountCreated),
    },
    ...(workColumns.some(isPair) ? { breakdowns: [toSubQuery(0), toSubQuery(1)] } : toSubQuery(0)),
    showColumns,
    orderBy: [...ordering.keys()],
    sortDirection: [...ordering.values()],
  };
}
