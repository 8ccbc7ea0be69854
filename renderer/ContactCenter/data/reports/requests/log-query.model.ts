/*
 * Builds the GraphQL queries for one page, the total count and the exported file of a log. What
 * differs between calls and messages is kept in two `LogSource` objects, so the three builders
 * work for both. Each builder joins the shared variables for period and order with those of the
 * source, adds its own, and passes them to `buildQuery` with the paths of the fields to return.
 */
import type { IsoText } from '@core/utils/iso-text.model';
import { getPeriodDates } from '../report-period.model';
import type { ReportRequest } from './report-query-params.model';
import type { ReportPageParams } from '../report.model';
import { buildQuery, type GqlQuery, type GqlVariable } from './gql-query.model';
import { buildCallCondition, buildMessageCondition } from './log-condition.model';
import { listFields, logColumns } from './log-columns.model';

export type LogSource = {
  /** The name of the query that returns the entries. */
  field: 'calllog' | 'messagelog';
  /** The name of the query that returns the link to an exported file. */
  reportField: 'calllogReport' | 'messagelogReport';
  /** The only sortable column. */
  startColumn: string;
  /**
   * The paths are relative to one entry. `buildLogQuery` has to put `items.` in front of them,
   * whereas `buildExportQuery` uses them unchanged.
   */
  fields: Readonly<Record<string, readonly string[]>>;
  /**
   * Returns only the variables that are specific to the log. They are spread last in the shared
   * `getVariables`, so a variable with the same name would replace the shared one.
   */
  getVariables(request: ReportRequest): Record<string, GqlVariable>;
};

const where = (value: unknown): GqlVariable => ({ type: 'DalRequestFilterInput', value });

export const callLogSource: LogSource = {
  field: 'calllog',
  reportField: 'calllogReport',
  startColumn: 'callStart',
  fields: logColumns.callLog,
  // `mediaOnly` is sent even without the filter, as `!!` turns a missing value into false.
  getVariables: (request) => ({
    where: where(buildCallCondition(request)),
    mediaOnly: { type: 'Boolean', value: !!request.filters.media },
  }),
};

export const messageLogSource: LogSource = {
  field: 'messagelog',
  reportField: 'messagelogReport',
  startColumn: 'timeStamp',
  fields: logColumns.messageLog,
  getVariables: (request) => {
    // The variable holds a single type, so it is only set to the selected one if there is exactly
    // one: `['MMS']` gives `MMS`, while none or several give `UNKNOWN`.
    const types = request.filters['message-type'] ?? [];
    return {
      messagetype: { type: 'MessageType', value: types.length === 1 ? types[0] : 'UNKNOWN' },
      where: where(buildMessageCondition(request)),
    };
  },
};

function getVariables(
  source: LogSource,
  request: ReportRequest,
  accountCreated: IsoText,
): Record<string, GqlVariable> {
  const [from, to] = getPeriodDates(request.period, accountCreated);
  // Sorting by other columns is ignored, and the order is then descending. The start column is
  // always sorted by the `created` field.
  const order = request.sorting[source.startColumn]?.order ?? 'desc';
  return {
    from: { type: 'DateTime!', value: from },
    to: { type: 'DateTime!', value: to },
    order: { type: '[DalRequestSortInput!]', value: { created: order.toUpperCase() } },
    ...source.getVariables(request),
  };
}

/**
 * Page numbers start at 1, so the first page skips nothing, and page 3 with 50 entries skips 100.
 */
const getPage = ({ pageNumber, size }: ReportPageParams): Record<string, GqlVariable> => ({
  take: { type: 'Int', value: size },
  skip: { type: 'Int', value: (pageNumber - 1) * size },
});

export const buildLogQuery = (
  source: LogSource,
  request: ReportRequest,
  pageParams: ReportPageParams,
  accountCreated: IsoText,
): GqlQuery =>
  buildQuery(
    source.field,
    { ...getVariables(source, request, accountCreated), ...getPage(pageParams) },
    listFields(source.fields, request.columns).map((path) => `items.${path}`),
  );

/**
 * Reuses the page query with the smallest page, because only `totalCount` matters. The filters
 * have to be the same as for the page, otherwise the total wouldn't fit the list.
 */
export const buildCountQuery = (
  source: LogSource,
  request: ReportRequest,
  accountCreated: IsoText,
): GqlQuery =>
  buildQuery(
    source.field,
    {
      ...getVariables(source, request, accountCreated),
      ...getPage({ pageNumber: 1, size: 1 }),
    },
    ['totalCount', 'items.id'],
  );

/**
 * There is no `take` or `skip`, so the file isn't limited to the visible page. The time zone of
 * the period is sent along only here.
 */
export const buildExportQuery = (
  source: LogSource,
  request: ReportRequest,
  accountCreated: IsoText,
): GqlQuery =>
  buildQuery(
    source.reportField,
    {
      ...getVariables(source, request, accountCreated),
      timezone: { type: 'String!', value: request.period.timezoneId },
    },
    ['downloadLink', ...listFields(source.fields, request.columns, { forExport: true })],
  );
