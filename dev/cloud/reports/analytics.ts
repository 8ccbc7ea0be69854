/*
 * Answers report requests by running SQL-like column expressions over rows built from the
 * scenario's calls and status history. The source named in the URL turns the filters into rows,
 * one `Query` per breakdown turns those rows into lines, and all lines are then sorted together
 * and grouped with their totals. The JSON route returns one page of these groups, and the CSV
 * route exports all of them. Both go through `computeReport`, so filters, order and grouping agree
 * between the screen and the file.
 */
import { DateTime } from 'luxon';
import { type CloudRequest, json, Refusal } from '../http/router.ts';
import {
  dateText,
  listOf,
  number,
  oneOf,
  optional,
  readBody,
  record,
  type Shaped,
  text,
} from '../http/shape.ts';
import { endpoints } from '../backend/endpoints.ts';
import { createCall } from '../scenario/calls.ts';
import { type Call, type CallOrigin, type CallOutcome } from '../scenario/journal.ts';
import { mayRead, rightsOf } from '../scenario/rights.ts';
import { type StatusHistory } from '../scenario/status-history.ts';
import { isTimeZone } from '../scenario/time-zones.ts';
import { type User } from '../scenario/users.ts';
import { addRoute, type Service } from '../service.ts';
import { exportLines } from './analytics-export.ts';
import { toJsonValue } from './functions.ts';
import { type Direction, type Line, Query, type Row, sortLines } from './query.ts';
import { EMPTY_GUID, listEmployees, type Period, toCallRow, toStatusRow } from './rows.ts';

/**
 * `timezoneId` is the only required filter, because it decides which instants `from` and `to`
 * mean. The two durations aren't used to select calls here. They reach `toCallRow` with the rest
 * of the filters.
 */
const reportFilters = record({
  campaignIds: optional(listOf(text)),
  results: optional(listOf(oneOf('Connected', 'Dropped', 'Missed', 'NoAnswer', 'VoiceMail'))),
  origins: optional(listOf(oneOf('Callback', 'Incoming', 'Internal', 'Outgoing', 'Outcamp'))),
  businessNumbers: optional(listOf(text)),
  employeeIds: optional(listOf(text)),
  workgroupIds: optional(listOf(text)),
  effectiveDurationSec: optional(number),
  serviceLevelSec: optional(number),
  timezoneId: text,
  from: optional(dateText),
  to: optional(dateText),
});
const subQuery = record({ workColumns: listOf(text), groupBy: listOf(text) });
const direction = oneOf<Direction>('ASC', 'DESC', 'ASC NULLS FIRST', 'DESC NULLS FIRST');
/**
 * The queries come either as `breakdowns` or as a single `workColumns` with `groupBy`. The other
 * lists refer to the result: `showColumns` and `orderBy` contain aliases of computed columns.
 */
const reportRequest = record({
  filters: reportFilters,
  workColumns: optional(listOf(text)),
  breakdowns: optional(listOf(subQuery)),
  showColumns: listOf(text),
  groupBy: optional(listOf(text)),
  orderBy: listOf(text),
  sortDirection: listOf(direction),
  page: optional(number),
  pageSize: optional(number),
});
type ReportRequest = Shaped<typeof reportRequest>;
type ReportFilters = ReportRequest['filters'];

/**
 * Requests write "NoAnswer" where the journal has "noAnswer", so filter values are converted
 * before they are compared.
 */
const lowerFirst = (word: string): string => word.charAt(0).toLowerCase() + word.slice(1);

/** Whether a filter accepts the value. An empty or missing filter accepts all values. */
const isWanted = (wanted: readonly string[] | undefined, value: string): boolean =>
  !wanted || wanted.length === 0 || wanted.includes(value);

/**
 * A period without a start begins in 1970, and one without an end lasts until now.
 */
function readPeriod({ timezoneId, from, to }: ReportFilters): Period {
  // Must come before the dates are read. By default, Luxon turns a date in an unknown zone into
  // NaN, and every comparison with NaN is false, so calls would silently vanish from the report.
  if (!isTimeZone(timezoneId)) throw new Refusal(400, { message: `No time zone ${timezoneId}` });
  // A text without an offset is local time in the zone of the report. For example, midnight on
  // 2026-03-31 in America/New_York is 04:00 UTC.
  const toTimestamp = (time: string) => DateTime.fromISO(time, { zone: timezoneId }).toMillis();
  return {
    from: from === undefined ? 0 : toTimestamp(from),
    to: to === undefined ? Date.now() : toTimestamp(to),
    timezone: timezoneId,
  };
}

/**
 * Both ends of the period are inclusive. A call without an outcome counts as missed, and a call
 * without a campaign or workgroup has the empty id, so a filter by real ids excludes it. Employees
 * aren't checked here, because each source assigns calls to employees differently.
 */
const isCallWanted = (call: Call, filters: ReportFilters, { from, to }: Period): boolean => {
  const { campaignIds, results, origins, businessNumbers, workgroupIds } = filters;
  return (
    call.state === 'completed' &&
    call.at.getTime() >= from &&
    call.at.getTime() <= to &&
    isWanted(origins?.map(lowerFirst) as CallOrigin[] | undefined, call.origin) &&
    isWanted(results?.map(lowerFirst) as CallOutcome[] | undefined, call.outcome ?? 'missed') &&
    isWanted(businessNumbers, call.businessNumber) &&
    isWanted(campaignIds, call.campaign?.id ?? EMPTY_GUID) &&
    isWanted(workgroupIds, call.workgroupGuid ?? EMPTY_GUID)
  );
};

/** Returns the rows of a report before they are grouped. */
type ListRows = (filters: ReportFilters, user: User, columns: string[]) => Row[];
/**
 * `fields` are the column names that expressions can refer to. `Query` gets them separately from
 * the rows, which may be empty.
 */
type Source = { list: ListRows; fields: string[] };

/** Groups the lines that have equal values in the columns with these aliases. */
function groupLines(lines: Line[], aliases: string[]): Line[][] {
  // A map keeps the order of insertion. Groups therefore appear in the order of their first lines,
  // and lines stay sorted within a group.
  const groups = new Map<string, Line[]>();
  for (const line of lines) {
    // The JSON text compares dates and lists by content instead of identity, and keeps ["a,b"]
    // apart from ["a","b"].
    const key = JSON.stringify(aliases.map((alias) => line.read(alias)));
    const group = groups.get(key);
    if (group) group.push(line);
    else groups.set(key, [line]);
  }
  return [...groups.values()];
}

/** Handles requests for reports. A request contains the expressions that compute the columns. */
export function addAnalyticsRoutes(service: Service, history: StatusHistory): void {
  const { scenario } = service;

  // Shared by all sources that are based on calls. The check of `kind` has to be first, because
  // the other checks read fields of a call.
  const listCalls = (filters: ReportFilters, user: User): Call[] => {
    const period = readPeriod(filters);
    const rights = rightsOf(scenario, user);
    return scenario.journal
      .all()
      .filter(
        (entry): entry is Call =>
          entry.kind === 'call' &&
          isCallWanted(entry, filters, period) &&
          mayRead(rights, user, entry),
      );
  };

  /** Returns one row per call. Each call counts only for its owner. */
  const listOwnCalls: ListRows = (filters, user) =>
    listCalls(filters, user).flatMap((call) => {
      // The first employee listed is taken as the owner. A call without employees gets the empty
      // id, so it stays in the report unless there is a filter by employee.
      const [ownerId = EMPTY_GUID] = listEmployees(call);
      return isWanted(filters.employeeIds, ownerId)
        ? [toCallRow(scenario, call, filters.timezoneId, filters, [ownerId])]
        : [];
    });

  /** Returns one row per call or, if the report shows employees, one row per call and employee. */
  const listSharedCalls: ListRows = (filters, user, columns) => {
    // The columns are still unparsed expressions at this point, so this is a plain text search.
    const isByEmployee = columns.some((column) => column.includes('assigned_agent_guid'));
    return listCalls(filters, user).flatMap((call) => {
      // Unlike in `listOwnCalls`, a call without any employee is left out even if the filter is
      // empty.
      const employees = listEmployees(call).filter((guid) => isWanted(filters.employeeIds, guid));
      if (employees.length === 0) return [];
      // A call with employees A and B becomes the rows [A] and [B] in a report by employee.
      // Otherwise it is one row with [A, B], so that the call isn't counted twice.
      const shares = isByEmployee ? employees.map((guid) => [guid]) : [employees];
      return shares.map((share) => toCallRow(scenario, call, filters.timezoneId, filters, share));
    });
  };

  /**
   * The report shows a total for each employee and a line for each session. Each period in a status
   * counts for both, so this function returns two rows: with and without the id of the session.
   */
  const listStatuses: ListRows = (filters) => {
    const period = readPeriod(filters);
    // Starts from the known users, so ids in the filter that belong to nobody have no effect.
    const guids = [...scenario.users.keys()].filter((guid) => isWanted(filters.employeeIds, guid));
    return history
      .listSpans(period.from, period.to, guids)
      .map((span) => toStatusRow(scenario, span, period))
      .flatMap((sessionRow) => {
        // A copy is needed, because the session row must keep its own id.
        const totalRow = { ...sessionRow, session_id: null };
        return [sessionRow, totalRow];
      });
  };

  // The samples are never shown. Only the keys of their rows are used, so the field names are
  // known even when a report has no rows and can't differ from what `toCallRow` and `toStatusRow`
  // return.
  const sampleCall = createCall({ origin: 'incoming', clientNumber: '', businessNumber: '' });
  const callFields = Object.keys(toCallRow(scenario, sampleCall, 'UTC', {}, []));
  const sampleSpan = { userGuid: '', sessionId: '', statusId: '', start: 0, end: 0 };
  const statusFields = Object.keys(
    toStatusRow(scenario, sampleSpan, { from: 0, to: 0, timezone: 'UTC' }),
  );
  // Calls outside campaigns carry the empty id and are dropped here.
  const listCampaignCalls: ListRows = (...filterArguments) =>
    listOwnCalls(...filterArguments).filter(({ campaign_id }) => campaign_id !== EMPTY_GUID);
  // The keys are the values of `:source` in the URL. Some sources share the same rows and differ
  // only in the expressions that a request sends.
  const sources: Record<string, Source> = {
    campaigns: { list: listCampaignCalls, fields: callFields },
    dispositions: { list: listOwnCalls, fields: callFields },
    callvolumes: { list: listSharedCalls, fields: callFields },
    teamproductivity: { list: listStatuses, fields: statusFields },
  };

  /**
   * Computes a report as groups of sorted lines. A group is a total with its detail lines or, in
   * reports without details, a single line.
   */
  const computeReport = (request: CloudRequest, user: User): [ReportRequest, Line[][]] => {
    const body = readBody(request, reportRequest);
    const { workColumns, breakdowns, groupBy = [], orderBy, sortDirection } = body;
    // `breakdowns` takes precedence if both forms are present. An empty `breakdowns` list isn't
    // replaced by `workColumns` and is refused below.
    const subQueries = breakdowns ?? (workColumns ? [{ workColumns, groupBy }] : []);
    const source = sources[request.params['source'] ?? ''];
    if (!source || subQueries.length === 0) throw new Refusal(400, { message: 'No such report' });
    // Rows are listed again for each query, because the requested columns can change how calls are
    // split into rows.
    const queries = subQueries.map(({ workColumns: columns, groupBy: aliases }) => {
      const rows = source.list(body.filters, user, columns);
      return new Query(columns, aliases, rows, source.fields);
    });
    // The lines of all queries are sorted as one list, since the order of the groups follows from
    // it.
    const lines = sortLines(
      queries.flatMap((query) => query.lines()),
      orderBy,
      sortDirection,
    );
    // The last query is treated as the one that computes the totals.
    const totalsQuery = queries.at(-1);
    // A column that is null in the totals, or that only shows the session, distinguishes detail
    // lines from each other. It must not be part of the key that joins them to their total.
    const isOnlyInDetails = (alias: string) =>
      totalsQuery?.isNull(alias) || totalsQuery?.isField(alias, 'session_id');
    // With the aliases "employee" and "session", where "session" is only in the details, lines are
    // grouped by "employee" alone. If no alias remains, all lines have the same key and form one
    // group.
    const allAliases = subQueries[0]?.groupBy ?? [];
    const aliasesOfTotals = allAliases.filter((alias) => !isOnlyInDetails(alias));
    const hasDetails = aliasesOfTotals.length < allAliases.length;
    return [body, hasDetails ? groupLines(lines, aliasesOfTotals) : lines.map((line) => [line])];
  };

  const base = endpoints.statisticsApiBaseUrl;
  addRoute(service, 'POST', `${base}/:source/report`, (request, user) => {
    // Pages are counted from 1.
    const [{ showColumns, page = 1, pageSize = 100 }, groups] = computeReport(request, user);
    // Pages consist of groups, not lines, so a total is never separated from its details. Page 2
    // with a size of 100 shows the groups with indexes 100 to 199, which can be more than 100
    // lines. `entries` below counts groups too.
    const shown = groups.slice((page - 1) * pageSize, page * pageSize).flat();
    return json({
      rows: shown.map((line) => showColumns.map((alias) => toJsonValue(line.read(alias)))),
      columns: showColumns,
      entries: groups.length,
    });
  });

  addRoute(service, 'POST', `${base}/:source/csv`, (request, user) => {
    // The page and its size are ignored, so the file contains the whole report. The export gets
    // the time zone of the user, while the period is still read in the zone of the filters.
    const [{ showColumns }, groups] = computeReport(request, user);
    return {
      status: 200,
      headers: { 'content-type': 'text/csv; charset=utf-8' },
      body: exportLines(scenario, showColumns, groups.flat(), user.timezone),
    };
  });
}
