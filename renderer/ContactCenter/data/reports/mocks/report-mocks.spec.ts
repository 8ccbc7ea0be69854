/*
 * Checks that the mock reports fill the columns of the real report profiles, and that added mock
 * users get unused ids. The report tests use a fixed company instead of the loaded one, and fake
 * timers instead of real delays. `settle` moves the clock past those delays, then `listFilled`
 * reduces the answer to the column ids that have a value, which must equal the expected list.
 */
import { TestBed } from '@angular/core/testing';
import { fake } from '@core/testing/fake';
import type { User } from '../../users/user.model';
import { HttpUsersApiService, UsersApiService } from '../../users/users-api.service';
import { createUserMocks } from '../../users/mocks/users-mock-api.service';
import { mapReportNode } from '../group-rows.model';
import { callLogProfile } from '../profiles/call-log-profile.model';
import { getDefaultBreakdowns, getDefaultColumnIds } from '../report-profile.model';
import { isGrouped, type ReportData } from '../report.model';
import { AnalyticsReportsService } from '../requests/analytics-reports-api.service';
import { LogReportsService } from '../requests/log-reports-api.service';
import { getShippedProfile } from '../testing/shipped-profiles';
import { createReportMocks, MockCompanyService } from './report-mocks.providers';

/**
 * The active and the archived campaign have different ids, so the call log test can tell their
 * calls apart.
 */
const company = {
  userGuids: ['ann', 'omar'],
  campaignIds: ['spring'],
  archivedCampaignIds: ['winter'],
  businessNumbers: ['+15125550100'],
  workgroups: [{ guid: 'sales', name: 'Sales' }],
  agentDispositionIds: ['sold'],
};

beforeEach(() => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      createReportMocks({ useMocks: true }),
      fake(MockCompanyService, { load: async () => company }),
    ],
  });
});
afterEach(() => void vi.useRealTimers());

async function settle<Value>(promise: Promise<Value>): Promise<Value> {
  // The mock has already started its delay when its promise is passed in, and 5000 covers both the
  // 2000 of the call log and the 600 of the analyses. The async variant also runs promise
  // callbacks between the timers.
  await vi.advanceTimersByTimeAsync(5000);
  return promise;
}
/**
 * Grouped nodes keep their values in `total`. A column counts as filled if one row has a value
 * other than null or undefined, so 0 and false are enough. The order of `ids` is kept, which
 * allows a direct comparison with the columns.
 */
const listFilled = ({ nodes }: ReportData, ids: readonly string[]) => {
  const rows = isGrouped(nodes) ? nodes.map(({ total }) => total) : nodes;
  return ids.filter((id) => rows.some((row) => id in row && (row as object)[id as never] != null));
};

it.each(['campaigns', 'dispositions', 'call-volume', 'team-productivity'])(
  'invents values for all columns of the analysis "%s"',
  async (id) => {
    const profile = getShippedProfile(id);
    const columns = getDefaultColumnIds(profile);
    const breakdowns = getDefaultBreakdowns(profile);
    const report = await settle(
      TestBed.inject(AnalyticsReportsService).getReport({
        ...{ profile, columns, breakdowns, filters: {}, sorting: {} },
        period: { id: '7days', timezoneId: 'UTC' },
        search: { type: null, target: '' },
        pageParams: { pageNumber: 1, size: 30 },
      }),
    );
    expect(listFilled(mapReportNode(report), columns)).toEqual(columns);
  },
);

it('invents values for all columns of the call log, and starts with campaign calls', async () => {
  const columns = callLogProfile.reportStructure.columns
    .map(({ id }) => id)
    .filter((id) => id !== 'dialTimeInSec');
  // The mock takes no parameters, so an empty object will do.
  const report = await settle(TestBed.inject(LogReportsService).getCallLogReport({} as never));
  expect(listFilled(report, columns)).toEqual(columns);
  // The first four rows are fixed: two calls of the active campaign, one of the archived campaign,
  // and one without a campaign.
  expect(report.nodes.slice(0, 4)).toMatchObject(
    ['spring', 'spring', 'winter', null].map((campaign) => ({ campaign })),
  );
});

it('invented users have ids that no real user has', async () => {
  // The gap between 7 and 900 shows that new ids continue after the highest real id (901, 902,
  // 903), and neither fill gaps nor follow the number of users.
  const real = [{ id: 7 }, { id: 900 }] as User[];
  const getAll = vi.spyOn(HttpUsersApiService.prototype, 'getAll').mockResolvedValue(real);
  // Adds to the providers from `beforeEach`. This must happen before the first `inject`, because
  // the test module can't be configured after that.
  TestBed.configureTestingModule({
    providers: [
      createUserMocks({
        useMockStatuses: false,
        useMockRealtimeMainStatuses: false,
        useMockRealtimeActiveStatuses: false,
        addMockUsers: 3,
      }),
    ],
  });
  const users = await TestBed.inject(UsersApiService).getAll();
  getAll.mockRestore(); // Other tests on this page need the original method
  expect(users.map(({ id }) => id)).toEqual([7, 900, 901, 902, 903]);
});
