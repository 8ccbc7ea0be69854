/*
 * Checks the query text and the variables that are built for pages, counts and exports of both
 * logs. No request is sent: the builders are called directly with a base request, and each case
 * replaces only the fields that it is about. The first test covers columns, paging and sorting,
 * and the table below it covers filters and searches.
 */
import { callLogProfile } from '../profiles/call-log-profile.model';
import {
  buildCountQuery,
  buildExportQuery,
  buildLogQuery,
  callLogSource,
  messageLogSource,
} from './log-query.model';
import type { ReportRequest } from './report-query-params.model';

const guid = '0f8fad5b-d9cb-469f-a165-70867728950e';
/**
 * Stands for the creation time of the account. It is earlier than the period of the request.
 */
const created = '2024-02-22T10:00:00Z';
/**
 * Has no filters, search or sorting, so each condition in a result comes from the fields that a
 * case adds.
 */
const request: ReportRequest = {
  profile: callLogProfile,
  filters: {},
  period: {
    startDate: '2026-03-01T00:00:00.000-06:00',
    endDate: '2026-03-01T23:59:59.999-06:00',
    isFullDay: true,
    timezoneId: 'America/Chicago',
  },
  search: { type: null, target: '' },
  sorting: {},
  columns: ['requestGuid'],
};
/**
 * With 50 entries per page, the third page starts after 100 entries, which is the `skip` that the
 * first test expects.
 */
const page = { pageNumber: 3, size: 50 };
/**
 * The fields replace those of the base request as a whole: a case that passes `filters` doesn't
 * keep any earlier filters.
 */
const getVariables = (source: typeof callLogSource, fields: Partial<ReportRequest>) =>
  // Removes undefined fields, because they aren't sent.
  JSON.parse(
    JSON.stringify(buildLogQuery(source, { ...request, ...fields }, page, created).variables),
  );

it('requests one page with the fields for the visible columns, without duplicates', () => {
  const columns = ['callStart', 'contact', 'owner', 'participants'];
  const { query, variables } = buildLogQuery(callLogSource, { ...request, columns }, page, created);
  expect(query).toContain(
    'query ($from: DateTime!, $to: DateTime!, $order: [DalRequestSortInput!]',
  );
  // Several columns share fields here. `contact` and `participants` both need `agents.guid`, and
  // `owner` and `participants` both need `callOwnerInfo`, but each field may appear only once.
  // Groups are in the order in which they are first needed, so the other agent fields join the
  // group that `contact` opened.
  expect(query).toContain(
    'items { created, client { address }, callInfo { origin }, agents { guid, wasConnected, role, phone, callStatus }, callOwnerInfo { data, resultType } }',
  );
  // The base request has no sorting, so this also covers the default order, newest first.
  expect(variables).toMatchObject({ take: 50, skip: 100, order: { created: 'DESC' } });

  // A count doesn't depend on the visible columns: it requests `totalCount` and the id of a single
  // entry.
  const count = buildCountQuery(callLogSource, request, created);
  expect(count.query).toContain('{ totalCount, items { id } }');
  expect(count.variables).toMatchObject({ take: 1, skip: 0 });

  // In an export the fields are next to `downloadLink` and not inside `items`, and `note` brings
  // its additional fields.
  const file = buildExportQuery(callLogSource, { ...request, columns: ['note'] }, created);
  expect(file.query).toContain('{ downloadLink, comment, updated, updatedBy { name } }');
  expect(file.variables).toMatchObject({ timezone: 'America/Chicago' });
  // An export covers the entire period, so it must not be limited to a page.
  expect(file.variables).not.toHaveProperty('take');
});

/**
 * The cases that use this set `guids` themselves. For calls the three options become three
 * alternatives. For messages `anyPhone` is ignored, so with empty `guids` only the condition for
 * requests without agents is left.
 */
const employee = { guids: [guid], noEmployee: true, anyPhone: true } as const;

// Each row has a name, a log, the changed request fields and the expected variables.
// `toMatchObject` accepts additional object fields, so a row lists only what matters to it, but
// arrays need the same number of elements.
it.each<[string, typeof callLogSource, Partial<ReportRequest>, object]>([
  [
    'finds everything without filters',
    callLogSource,
    {},
    { where: { callInfo: {}, flags: {}, voicemailInfo: {}, and: [{}, {}] }, mediaOnly: false },
  ],
  [
    'filters calls',
    callLogSource,
    {
      filters: {
        directions: ['inbound', 'callback'],
        results: ['noAnswer'],
        'system-dispositions': ['0', '18'],
        employee: { ...employee, guids: [guid] },
        workgroups: { guids: [], directCalls: true },
        media: true,
      },
    },
    {
      where: {
        callInfo: {
          origin: { in: ['INCOMING', 'CALLBACK'] },
          systemDisposition: { in: ['NONE', 'NORMAL'] },
        },
        flags: { state: { in: ['NO_ANSWER'] } },
        and: [
          {
            or: [
              { agents: { any: false } },
              { agents: { some: { guid: { in: [guid] } } } },
              { agents: { some: { and: [{ phone: { neq: null } }, { wasConnected: true }] } } },
            ],
          },
          { callInfo: { groups: { any: false } } },
        ],
      },
      mediaOnly: true,
    },
  ],
  [
    'filters messages',
    messageLogSource,
    { filters: { 'message-type': ['MMS'], employee: { ...employee, guids: [] } } },
    { messagetype: 'MMS', where: { and: [{ agents: { any: false } }, {}] } },
  ],
  [
    'finds a call by the guid in its trace id',
    callLogSource,
    { search: { type: 'traceId', target: `proxy-1:${guid}` } },
    { where: { requestGuid: { eq: guid } } },
  ],
  [
    'finds clients by phone numbers if their names were searched',
    messageLogSource,
    { search: { type: 'client', target: ['+15550001'] } },
    { where: { client: { address: { in: ['+15550001'] } } } },
  ],
  [
    'finds a transcription',
    callLogSource,
    { search: { type: 'vtt', target: 'refund' } },
    { where: { voicemailInfo: { text: { icontains: 'refund' } } } },
  ],
])('%s', (_, source, fields, expected) =>
  expect(getVariables(source, fields)).toMatchObject(expected),
);
