/*
 * Tests the request bodies that `buildAnalyticsReportRequest` creates from real profiles: filters
 * and period, ordering, work columns with filled placeholders, and the columns of an export.
 * `build` supplies a complete request, of which each test changes a few fields. The expectations
 * quote aliases and SQL from the profiles, so a change to a profile can break them.
 */
import { EMPTY_GUID, GENERAL_VOICEMAIL_BOX_ID } from '../../interactions/request.model';
import { getDefaultColumnIds } from '../report-profile.model';
import { getShippedProfile } from '../testing/shipped-profiles';
import { buildAnalyticsReportRequest } from './analytics-request.model';
import type { ReportRequest } from './report-query-params.model';

const created = '2024-02-22T10:00:00Z';
/**
 * The given fields replace the defaults as a whole and aren't merged with them. Without `columns`,
 * the profile's default columns are requested.
 */
const build = (id: string, fields: Partial<ReportRequest>, options?: { forExport: boolean }) => {
  const profile = getShippedProfile(id);
  const request: ReportRequest = {
    profile,
    filters: {},
    period: { id: '7days', timezoneId: 'Australia/Sydney' },
    search: { type: null, target: '' },
    sorting: {},
    columns: getDefaultColumnIds(profile),
    ...fields,
  };
  return buildAnalyticsReportRequest(request, created, options);
};

// The clock is fixed because a period ends at the current time. 20:00 UTC is 07:00 of the next day
// in Sydney, so a period calculated from the UTC date would fail the test.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-10T20:00:00Z') }));
afterEach(() => void vi.useRealTimers());

it('sends the filters, and a period that ends at the current time', () => {
  // `as const` makes `guids` readonly, which is why a new array replaces it below. `anyPhone` and
  // `directCalls` are set too, but add nothing to the expected filters.
  const employee = { guids: ['ann'], noEmployee: true, anyPhone: true, gvm: true } as const;
  const { filters } = build('call-volume', {
    filters: {
      employee: { ...employee, guids: ['ann'] },
      directions: ['inbound', 'outcamp'],
      results: ['voiceMail'],
      workgroups: { guids: ['sales'], directCalls: true },
      'service-level': 30,
    },
  });
  // The seven days include the current one, so the period starts at midnight six days earlier.
  expect(filters).toEqual({
    employeeIds: ['ann', EMPTY_GUID, GENERAL_VOICEMAIL_BOX_ID],
    origins: ['Incoming', 'Outcamp'],
    results: ['VoiceMail'],
    workgroupIds: ['sales'],
    serviceLevelSec: 30,
    timezoneId: 'Australia/Sydney',
    // In Sydney, it is already the 11th.
    from: '2026-03-05T00:00:00.000+11:00',
    to: '2026-03-11T07:00:00.000+11:00',
  });
  // No filter is set here, so the 30 seconds come from the default threshold in the profile.
  expect(build('campaigns', {}).filters).toMatchObject({ effectiveDurationSec: 30 });
  // `scheduled` has no entry in the table of results, and the error must name it.
  expect(() => build('call-volume', { filters: { results: ['scheduled'] } })).toThrow('scheduled');
});

it('sorts by the column that the user has chosen, or by the default column of the report', () => {
  const getOrder = (sorting: ReportRequest['sorting']) => {
    const { orderBy, sortDirection } = build('campaigns', { sorting });
    return [orderBy, sortDirection];
  };
  expect(getOrder({})).toEqual([['CampaignCreated'], ['DESC']]);
  expect(getOrder({ campaign: { id: 'campaign-name', order: 'asc' } })).toEqual([
    ['CampaignName'],
    ['ASC'],
  ]);
});

it('requests a single total without a breakdown, and one row for each employee with a breakdown', () => {
  const columns = ['inbound-dynamic', 'talk-time'];
  const total = build('call-volume', { columns });
  // Without a breakdown there is nothing to sort by. `$ORDERBY$` then falls back to the first
  // shown alias, which matches the window ordered by `InboundDynamic` below.
  expect(total).toMatchObject({ groupBy: [], orderBy: [], sortDirection: [] });
  expect(total).toHaveProperty(
    'workColumns',
    expect.arrayContaining([
      'InboundPrev: lagInFrame(toNullable(Inbound)) OVER(ORDER BY InboundDynamic)',
      'TalkTime: sum(talk_time)',
    ]),
  );
  const byEmployee = build('call-volume', { columns, breakdowns: { primary: 'employee' } });
  expect(byEmployee).toMatchObject({
    groupBy: ['EmployeeId'],
    orderBy: ['EmployeeLastName', 'EmployeeFirstName'],
    sortDirection: ['ASC', 'ASC'],
    showColumns: ['EmployeeId', 'InboundDynamic', 'InboundDynamicPercent', 'TalkTime'],
  });
  expect(byEmployee).toHaveProperty(
    'workColumns',
    expect.arrayContaining(['TalkTime: sum(agent_talk_time)']),
  );
});

it('requests details and totals if there are two breakdowns', () => {
  const columns = ['inbound-dynamic', 'inbound-connected'];
  const request = build('call-volume', {
    columns,
    breakdowns: { primary: 'employee', secondary: 'day' },
  });
  // No sorting is given, so each breakdown uses its own default direction. `NULLS FIRST` puts an
  // employee's total, whose `DayInt` is NULL, before the days of that employee.
  expect(request).toMatchObject({
    orderBy: ['EmployeeLastName', 'EmployeeFirstName', 'DayInt'],
    sortDirection: ['ASC', 'ASC', 'DESC NULLS FIRST'],
  });
  // Narrows the union type, since a request with a single query has no `breakdowns`.
  if (!('breakdowns' in request)) throw new Error('Two queries were expected');
  const [details, totals] = request.breakdowns;
  expect(details.groupBy).toEqual(['EmployeeId', 'Day', 'DayInt']);
  expect(details.workColumns).toContain('DayInt: toStartOfDay(time_with_tz)');
  expect(details.workColumns).toContain(
    'InboundPrev: if(isNull(Day), NULL, lagInFrame(toNullable(Inbound)) OVER(PARTITION BY EmployeeId ORDER BY EmployeeLastName, EmployeeFirstName, DayInt))',
  );
  expect(totals.workColumns).toContain('DayInt: NULL');
  expect(totals.workColumns).toContain(
    'InboundConnected: countIf(origin = 1 and arrayExists(aid -> aid = EmployeeId, connected_agents_ids))',
  );
});

it('an export contains other aliases than the table', () => {
  const { showColumns } = build('campaigns', { columns: ['campaign', 'acd'] }, { forExport: true });
  expect(showColumns).toEqual([
    'CampaignName',
    'CampaignStateName',
    'CampaignCreated',
    'ACD',
    'ACDseconds',
  ]);
});
