/*
 * Runs report, export and log requests against a cloud that is started once, and compares the
 * answers with figures computed from the scenario's call journal. `beforeAll` fills the shared
 * `cloud`, `calls` and `period`, so code outside the tests may read them only through functions
 * that run later, such as `logQuery`. Requests go through `send`, and `ask` adds the parsing of
 * JSON answers. The column lists `employee` and `counts` are shared by several reports, so a
 * change to them affects more than one test.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { parseCsv } from '../http/csv.ts';
import { type Cloud, startCloud } from '../index.ts';
import { presenceOf } from '../scenario/call-times.ts';
import { type Call } from '../scenario/journal.ts';
import { formatDay, formatDuration } from './export-texts.ts';

const DAY_IN_MS = 24 * 3600_000;

let cloud: Cloud;
let calls: Call[];
let period: { timezoneId: string; from: string; to: string };
beforeAll(async () => {
  cloud = await startCloud();
  const now = Date.now();
  // The same `since` limits both the requested period and the expected calls. With two different
  // limits, calls near the edge would be counted on one side only.
  const since = now - 30 * DAY_IN_MS;
  period = {
    timezoneId: 'America/Chicago',
    from: new Date(since).toISOString(),
    to: new Date(now).toISOString(),
  };
  calls = cloud.scenario.journal
    .all()
    .filter((entry) => entry.kind === 'call')
    .filter(({ state, at }) => state === 'completed' && at.getTime() >= since);
});
afterAll(() => cloud.stop());

function send(path: string, body: object): Promise<Response> {
  // Requests are signed as the first user of the scenario. The default only satisfies the
  // destructuring when there are no users.
  const [{ email } = { email: '' }] = cloud.scenario.users.values();
  return fetch(cloud.address + path, {
    method: 'POST',
    headers: {
      authorization: `Bearer ${cloud.control.issueToken({ email, kind: 'access' })}`,
      'content-type': 'application/json',
    },
    body: JSON.stringify(body),
  });
}

/**
 * Parses the body whatever the status is, so tests can also inspect refusals. The CSV test calls
 * `send` directly because its answer isn't JSON.
 */
async function ask(path: string, body: object) {
  const response = await send(path, body);
  return { status: response.status, body: await response.json() };
}

const employee = [
  'EmployeeId: assigned_agent_guid',
  'EmployeeFirstName: assigned_agent_first_name',
  'EmployeeLastName: assigned_agent_last_name',
];
/**
 * Columns can use other columns by name: `InboundConnected` needs `EmployeeId` from `employee`.
 * The `if` avoids a division by zero for employees without incoming calls. With 3 of 4 calls
 * connected, the percentage is 75.
 */
const counts = [
  'Inbound: countIf(origin = 1)',
  'InboundConnected: countIf(origin = 1 and arrayExists(aid -> aid = EmployeeId, connected_agents_ids))',
  'InboundConnectedPercent: if(Inbound == 0, 0, 100 * divide(InboundConnected, Inbound))',
  'TalkTime: sum(agent_talk_time)',
];

it('computes each employee’s total and daily figures from the recorded calls', async () => {
  const groupBy = ['EmployeeId', 'Day', 'DayInt'];
  const day = [
    'DayInt: toStartOfDay(time_with_tz)',
    "Day: formatDay(time_with_tz, '%b %d, %Y')",
    'InboundPrev: lagInFrame(toNullable(Inbound)) OVER(PARTITION BY EmployeeId ORDER BY DayInt)',
  ];
  // With NULL in place of the day, the same `groupBy` yields a single row per employee, which is
  // the total. NULLS FIRST then sorts it above the employee's days.
  const none = ['DayInt: NULL', 'Day: NULL', 'InboundPrev: NULL'];
  const { body } = await ask('/v4/statistics/callvolumes/report', {
    filters: period,
    breakdowns: [
      { workColumns: [...employee, ...day, ...counts], groupBy },
      { workColumns: [...employee, ...none, ...counts], groupBy },
    ],
    showColumns: ['EmployeeId', 'Day', 'Inbound', 'InboundConnected', 'InboundPrev'],
    orderBy: ['EmployeeLastName', 'EmployeeFirstName', 'DayInt'],
    sortDirection: ['ASC', 'ASC', 'DESC NULLS FIRST'],
    page: 2,
    pageSize: 3,
  });
  const rows: [string, string | null, number, number, number | null][] = body.rows;
  expect(body.entries).toBeGreaterThan(30);
  const totals = rows.filter(([, date]) => date === null);
  // Three totals on a page of three, along with their daily rows, show that `pageSize` counts
  // employees and not rows.
  expect(totals).toHaveLength(3);
  for (const [guid, , inbound, connected] of totals) {
    // A call counts for each agent who talked, so a transferred call can appear in the figures of
    // two employees.
    const own = calls.filter(
      ({ agents, origin }) =>
        origin === 'incoming' && agents.some((agent) => agent.guid === guid && agent.wasConnected),
    );
    expect(connected).toBe(own.length);
    // The daily rows must add up to the total, which would fail if paging cut off some days. For
    // daily counts of 5, 3 and 4, the expected previous figures are 3, 4 and null.
    const days = rows.filter(([id, date]) => id === guid && date !== null);
    expect(days.reduce((sum, [, , count]) => sum + count, 0)).toBe(inbound);
    // The newest day comes first. Each day also has the figure of the day before.
    expect(days.map(([, , , , previous]) => previous)).toEqual([
      ...days.slice(1).map(([, , count]) => count),
      null,
    ]);
  }
});

it('counts connected calls without a workgroup under the empty workgroup id', async () => {
  const { body } = await ask('/v4/statistics/callvolumes/report', {
    filters: period,
    workColumns: [
      'WorkgroupId: all_workgroup_ids',
      'All: countIf(final_status = 1)',
      'Connected: countIf(final_status = 1 and arrayExists(gid -> gid = WorkgroupId, connected_group_guids))',
    ],
    showColumns: ['WorkgroupId', 'All', 'Connected'],
    groupBy: ['WorkgroupId'],
    orderBy: ['WorkgroupId'],
    sortDirection: ['ASC'],
  });
  const rows: [string, number, number][] = body.rows;
  // Ascending order puts the id that consists of zeros before the ids of real workgroups.
  expect(rows[0]?.[0]).toMatch(/^0{8}-/);
  expect(rows[0]?.[1]).toBeGreaterThan(0);
  // An answered call lists its own workgroup, or the empty id, in `connected_group_guids`. Both
  // columns must therefore agree in every row, including the one for calls without a workgroup.
  expect(rows.map(([, , connected]) => connected)).toEqual(rows.map(([, all]) => all));
});

it('exports negative durations with a single minus sign, and dates in the user’s time zone', () => {
  // 3725 seconds are 1 hour (3600), 2 minutes (120) and 5 seconds.
  expect([-36, 3725].map(formatDuration)).toEqual(['-00:00:36', '01:02:05']);
  // In January, Chicago is 6 hours behind UTC, so 03:00 is still 21:00 on the previous day. Tokyo
  // is 9 hours ahead, so 20:00 is already 05:00 on the next day.
  expect(formatDay('2027-01-02T03:00:00Z', 'America/Chicago')).toBe('Jan 1, 2027');
  expect(formatDay('2027-01-01T20:00:00Z', 'Asia/Tokyo')).toBe('Jan 2, 2027');
});

it('exports figures with the table’s column titles and a name in every row', async () => {
  const response = await send('/v4/statistics/callvolumes/csv', {
    filters: period,
    workColumns: [...employee, ...counts],
    showColumns: ['EmployeeFirstName', 'EmployeeLastName', 'InboundConnectedPercent', 'TalkTime'],
    groupBy: ['EmployeeId'],
    orderBy: ['EmployeeLastName'],
    sortDirection: ['ASC'],
  });
  const [heads, ...rows] = parseCsv(await response.text());
  // The first and last name share one column, so four shown columns become three titles.
  expect(heads).toEqual(['Employee', 'Inb. connected, %', 'Talk time']);
  // The voicemail box isn't a user, so its row data has empty first and last names. The export has
  // to supply this name itself.
  expect(rows.map(([name]) => name)).toContain('General voicemail box');
  for (const row of rows) {
    expect(row).toEqual([
      expect.stringMatching(/\w/),
      expect.stringMatching(/^\d+(\.\d+)?%$/),
      expect.stringMatching(/^\d\d:\d\d:\d\d$/),
    ]);
  }
});

it('counts the status "On a call" for exactly as long as the agent talked', async () => {
  const [, { guid } = { guid: '' }] = cloud.scenario.users.values();
  const onCall = '00000000-0000-0000-0000-000000000003';
  const { body } = await ask('/v4/statistics/teamproductivity/report', {
    filters: { ...period, employeeIds: [guid] },
    workColumns: [
      'EmployeeId: agent_id',
      'SessionId: session_id',
      'SessionStart: if(isNull(session_id), NULL, min(state_start_ts))',
      `On a call seconds: sumIf(state_duration, status_in = '${onCall}')`,
      "On a call: formatDateTime(fromUnixTimestamp(`On a call seconds`), '%T')",
    ],
    showColumns: ['SessionStart', 'On a call seconds', 'On a call'],
    groupBy: ['EmployeeId', 'SessionId'],
    orderBy: ['SessionStart'],
    sortDirection: ['DESC NULLS FIRST'],
    page: 1,
    pageSize: 10,
  });
  // The row without a session has a NULL start and sorts first. It is expected to hold the time of
  // all sessions together.
  const [[start, seconds], ...sessions] = body.rows;
  // `entries` is 1 although more than 15 session rows follow, so it counts employees here. The
  // page size of 10 doesn't limit the sessions either.
  expect([start, body.entries]).toEqual([null, 1]);
  expect(sessions.length).toBeGreaterThan(15);
  // Uses the whole presence on the call, including holds, because the status stays "On a call"
  // during a hold. `talkTimeOf` would subtract holds for the call's owner.
  const talked = calls
    .flatMap((call) => call.agents.map((agent) => ({ agent, presence: presenceOf(call, agent) })))
    .map(({ agent, presence }) =>
      presence && agent.guid === guid ? Number(presence.end) - Number(presence.start) : 0,
    );
  expect(seconds * 1000).toBe(talked.reduce((sum, time) => sum + time, 0));
});

/**
 * A function, because `period` and `calls` are still unset when the file loads. The empty `flags`
 * and the empty last condition must not narrow the result.
 */
const logQuery = (fields: string) => ({
  query: `query ($from: DateTime!, $to: DateTime!, $where: DalRequestFilterInput, $take: Int) {
    calllog(from: $from, to: $to, where: $where, take: $take) { totalCount, items { ${fields} } } }`,
  variables: {
    from: period.from,
    to: period.to,
    take: 5,
    where: {
      callInfo: { origin: { in: ['INCOMING'] } },
      flags: {},
      and: [{ or: [{ agents: { some: { guid: { in: [calls[0]?.agents[0]?.guid] } } } }] }, {}],
    },
  },
});

it('finds the calls in the log that match all conditions', async () => {
  const { body } = await ask('/v4/requests/requestlog', logQuery('requestGuid, agents { guid }'));
  const guid = calls[0]?.agents[0]?.guid;
  // The log's agent filter also matches agents whose phone only rang, so `rung` has to be searched
  // too.
  const wanted = calls.filter(
    ({ origin, agents, rung }) =>
      origin === 'incoming' && [...agents, ...rung].some((agent) => agent.guid === guid),
  );
  // `take` limits the items to 5, while `totalCount` covers all matches.
  expect(body.data.calllog.items).toHaveLength(5);
  expect(body.data.calllog.totalCount).toBe(wanted.length);
});

it('refuses unknown names in queries for logs and reports', async () => {
  const log = await ask('/v4/requests/requestlog', logQuery('requestGuid, agent { guid }'));
  expect(log.body.errors[0].message).toContain('Cannot query field "agent"');
  const unknown = { showColumns: ['A'], groupBy: [], orderBy: [], sortDirection: [] };
  // A misspelled column, a function that isn't supported and a missing closing parenthesis. Each
  // must be refused with status 400, whereas the log reports its error in the body.
  for (const source of ['countIf(orgin = 1)', 'median(duration)', 'countIf(origin = 1']) {
    const report = { filters: period, workColumns: [`A: ${source}`], ...unknown };
    expect((await ask('/v4/statistics/callvolumes/report', report)).status).toBe(400);
  }
});
