/*
 * Browser tests that compare the figures in reports with the calls that they are made from. The
 * first test creates one employee's calls with known durations and follows them through the call
 * log, two reports and a CSV file. The others take the calls already in the cloud's journal,
 * compute the expected numbers in the test, and check them against filters and breakdowns. Days
 * are counted in one fixed time zone, so that the expected period doesn't depend on the machine.
 * The page is read repeatedly until it agrees, since results change some time after a click.
 */
import { DateTime } from 'luxon';
import { parseCsv } from '../dev/cloud/http/csv.ts';
import { type Cloud } from '../dev/cloud/index.ts';
import { type Call } from '../dev/cloud/scenario/journal.ts';
import { readDownload } from './controls.ts';
import { expect, test } from './page.ts';
import {
  breakDown,
  choosePeriod,
  editFilter,
  entryCount,
  addEmployee,
  openReport,
  readRows,
  addPastCall,
  results,
  toAgent,
  toggleOptions,
} from './reports.ts';

/**
 * Both the created calls and the period of the listed calls use this zone for their day limits.
 */
const zone = 'America/Chicago';
/**
 * Setting the hour, rather than adding hours to midnight, keeps the local time right on days when
 * the clocks change.
 */
const yesterdayAt = (hour: number): Date =>
  DateTime.now().setZone(zone).minus({ days: 1 }).startOf('day').set({ hour }).toJSDate();

/** Creates an employee with four calls. In the last call, the employee is only a consultant. */
function createDayOfCalls(cloud: Cloud) {
  // A new employee has no other calls, so the figures below come from these four alone.
  const wanda = addEmployee(cloud, 'Wanda', 'Truitt');
  // Takes the 21st user as the main agent of the last call, and stops the test early if there are
  // too few users.
  const [other] = [...cloud.scenario.users.values()].slice(20);
  if (!other) throw new Error('There is nobody else');
  // Shared base for the call with a hold, which overrides just that one value.
  const times = { greeting: 3, preview: 0, hold: 0, transfer: 0, wrapUp: 0 };
  addPastCall(cloud, { at: yesterdayAt(9), talkedFor: 100, agents: [toAgent(wanda)] });
  // Of the 300 seconds, 60 are spent on hold, so 240 count as talk time.
  addPastCall(cloud, {
    at: yesterdayAt(10),
    origin: 'outgoing',
    talkedFor: 300,
    agents: [toAgent(wanda)],
    times: { ...times, hold: 60 },
  });
  // The employee is rung but never connected, which makes this the one missed inbound call.
  addPastCall(cloud, { at: yesterdayAt(11), agents: [toAgent(wanda, { wasConnected: false })] });
  // The employee joins one minute after 12:00 and leaves 40 seconds later, so 40 of the call's 200
  // seconds are the employee's own.
  const joinedAt = new Date(yesterdayAt(12).getTime() + 60_000);
  const leftAt = new Date(joinedAt.getTime() + 40_000);
  addPastCall(cloud, {
    at: yesterdayAt(12),
    talkedFor: 200,
    agents: [toAgent(other), toAgent(wanda, { role: 'consultant', joinedAt, leftAt })],
  });
  return wanda;
}

test("an employee's calls have the same figures in the log, in both reports and in the exported file", async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid, firstName } = createDayOfCalls(cloud);
  await page.setViewportSize({ width: 1900, height: 1080 });
  await logIn();
  // Changing only the part after the "#" switches the report without reloading the page.
  await page.evaluate((id) => (location.hash = `#/reports/callLog?employee=${id}`), guid);
  await expect(results(page, 'Call log')).toBeVisible();
  await choosePeriod(page, 'Yesterday');
  await toggleOptions(page, 'Columns', 'Talk', 'Hold');
  await expect(entryCount(page, 4)).toBeVisible();
  // The missed call is left out, so three of the four rows remain.
  const readTalks = async () =>
    (await readRows(page, 'Call log'))
      .filter(({ Result }) => Result === 'Connected call')
      .map(({ Talk, Hold }) => [Talk, Hold]);
  // The latest call comes first: 200 s, then 300 s minus 60 s on hold, then 100 s. The log shows
  // the length of the whole call, even where the employee was only a consultant.
  await expect.poll(readTalks).toEqual([
    ['00:03:20', '00:00:00'],
    ['00:04:00', '00:01:00'],
    ['00:01:40', '00:00:00'],
  ]);

  await page.evaluate((id) => (location.hash = `#/reports/call-volume?employee=${id}`), guid);
  await expect(results(page, 'Call volume')).toBeVisible();
  await choosePeriod(page, 'Yesterday');
  await toggleOptions(page, 'Columns', 'Talk time');
  // The calls at 9, 11 and 12 o'clock are inbound. Two of these three were connected, which gives
  // 66.67%, and one was missed, which gives 33.33%.
  const figures = {
    Inbound: '3',
    Outbound: '1',
    'Inb. connected': '2 66.67%',
    'Out. connected': '1 100%',
    'Inb. missed': '1 33.33%',
    // The sum of 100 s, 240 s (300 s minus 60 s on hold), and 40 s as a consultant.
    'Talk time': '00:06:20',
  };
  const readFigures = () => readRows(page, 'Call volume');
  await expect.poll(readFigures).toEqual([expect.objectContaining(figures)]);
  // The other agent's part now counts as well: 100 s + 240 s + 200 s = 540 s, or 9 minutes.
  await breakDown(page, 'Day');
  // Without a breakdown by employee, the talk time includes all employees on the calls.
  await expect
    .poll(readFigures)
    .toEqual([expect.objectContaining({ ...figures, 'Talk time': '00:09:00' })]);
  await breakDown(page, 'Employee', 'Day');
  const group = results(page, 'Call volume').getByRole('row', { name: firstName });
  // Opening the group adds the row of its single day, so the group and the day have to show the
  // same figures.
  await group.getByRole('button', { name: 'Details' }).click();
  await expect
    .poll(readFigures)
    .toEqual([expect.objectContaining(figures), expect.objectContaining(figures)]);

  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'CSV' }).click();
  await page.getByRole('button', { name: 'Download' }).click();
  // The first line holds the column names. An empty file gives an empty header, so the checks
  // below fail on values rather than with an exception.
  const [head = [], ...lines] = parseCsv(await readDownload(await download));
  // Columns are found by name, not by a fixed position. In the file, the count stands without the
  // percentage that the page shows next to it.
  expect(lines.map((line) => line[head.indexOf('Inb. connected')])).toEqual(['2', '2']);
  const talkTimes = lines.map((line) => line[head.indexOf('Talk time')]);
  expect(talkTimes).toEqual([figures['Talk time'], figures['Talk time']]);

  await page.evaluate((id) => (location.hash = `#/reports/team-productivity?employee=${id}`), guid);
  await expect(results(page, 'Team productivity')).toBeVisible();
  await choosePeriod(page, 'Yesterday');
  // Unlike the talk time, the time in the status "On a call" includes the minute on hold.
  await expect
    .poll(() => readRows(page, 'Team productivity'))
    .toEqual([expect.objectContaining({ 'On a call': '00:07:20' })]);
});

/** Returns the calls of the last seven days, the default period of reports. */
function listCalls({ scenario }: Cloud): Call[] {
  // Today counts as one of the seven days, so the period starts at midnight six days ago.
  const since = DateTime.now().setZone(zone).startOf('day').minus({ days: 6 });
  return scenario.journal
    .all()
    .filter((entry) => entry.kind === 'call')
    .filter(({ state, at }) => state === 'completed' && at >= since.toJSDate());
}

/**
 * Pairs an option of a filter with the same condition in code. The test counts the calls that fit
 * and expects the report to show as many entries.
 */
type Case = {
  filter: string;
  choice: string | RegExp;
  fits: (call: Call, cloud: Cloud) => boolean;
};
/**
 * Employees count whether they took part in the call or were only rung.
 */
const isRung = (call: Call, wanted: string) =>
  [...call.agents, ...call.rung].some(({ guid }) => guid === wanted);
const cases: Case[] = [
  { filter: 'Direction', choice: 'Regular outbound', fits: ({ origin }) => origin === 'outgoing' },
  { filter: 'Direction', choice: 'Internal', fits: ({ origin }) => origin === 'internal' },
  { filter: 'Result', choice: 'Connected', fits: ({ outcome }) => outcome === 'connected' },
  {
    filter: 'Result',
    choice: 'Didn’t connect',
    // Dropped calls belong to neither "Connected" nor this choice, so the two don't add up to all
    // calls.
    fits: ({ outcome }) => outcome !== 'connected' && outcome !== 'dropped',
  },
  {
    filter: 'Media',
    choice: /recorded calls/,
    fits: ({ recording, voicemail }) => !!recording || !!voicemail,
  },
  {
    filter: 'Business number',
    choice: /Dallas branch/,
    fits: ({ businessNumber }) => businessNumber === '+12145550118',
  },
  {
    filter: 'Employee',
    choice: /^Nora Whitfield/,
    // The name in the choice and the first user in the map have to be the same person. The
    // workgroup and campaign cases below depend on the order of their data in the same way.
    fits: (call, { scenario }) => isRung(call, [...scenario.users.keys()][0] ?? ''),
  },
  {
    filter: 'Employee',
    choice: 'No employee',
    // Outsiders count too: a call that reached one of them doesn't match, even if no employee was
    // involved.
    fits: ({ agents, rung, outsiders }) => agents.length + rung.length + outsiders.length === 0,
  },
  {
    filter: 'Workgroup',
    choice: /^Service desk/,
    fits: ({ workgroupGuid }, { scenario }) => workgroupGuid === scenario.workgroups[0]?.guid,
  },
  {
    filter: 'Workgroup',
    choice: 'Direct calls',
    fits: ({ workgroupGuid }) => workgroupGuid === null,
  },
  {
    filter: 'Campaign',
    choice: /^Spring AC tune-up/,
    // Calls outside campaigns have null here, so this is checked before the ID is read.
    fits: ({ campaign }, { scenario }) =>
      campaign !== null && campaign.id === [...scenario.dialer.campaigns.keys()][0],
  },
  {
    filter: 'System disposition',
    choice: 'Busy',
    fits: ({ campaign }) => campaign?.systemDispositionId === '13',
  },
  {
    filter: 'Agent disposition',
    choice: 'Plan renewed',
    fits: ({ campaign }, { scenario }) =>
      campaign !== null &&
      campaign.agentDispositionId ===
        scenario.dialer.agentDispositions.find(({ name }) => name === 'Plan renewed')?.guid,
  },
];

test('each filter of the call log shows only matching calls', async ({ page, cloud, logIn }) => {
  await logIn();
  await openReport(page, 'Call log');
  const calls = listCalls(cloud);
  // The unfiltered count is checked first, so that a wrong period isn't mistaken for a broken
  // filter.
  await expect(entryCount(page, calls.length)).toBeVisible();
  await page.getByRole('button', { name: 'Expand filters' }).click();
  for (const { filter, choice, fits } of cases) {
    // The media choices are switches, while the other filters offer checkboxes. For choices given
    // as patterns, "exact" has no effect.
    await editFilter(page, filter, (popup) =>
      popup
        .getByRole(filter === 'Media' ? 'switch' : 'checkbox', { name: choice, exact: true })
        .click(),
    );
    const count = calls.filter((call) => fits(call, cloud)).length;
    // A filter that matches nothing would prove little, so each case needs at least one call in
    // the data.
    expect(count, filter).toBeGreaterThan(0);
    await expect(entryCount(page, count), `${filter}: ${choice}`).toBeVisible();
    // Filters would otherwise add up from case to case. The full count has to return before the
    // next one starts.
    await page.getByRole('button', { name: 'Reset filters' }).click();
    await expect(entryCount(page, calls.length)).toBeVisible();
  }
});

test('every breakdown of the call volume has the same total', async ({ page, cloud, logIn }) => {
  // The window is tall enough to render every row.
  await page.setViewportSize({ width: 1900, height: 6000 });
  await logIn();
  await openReport(page, 'Call volume');
  await expect(results(page, 'Call volume')).toBeVisible();
  // With 100 rows on a page, longer breakdowns aren't cut off at a smaller page size, which would
  // lower the sum.
  await page.getByRole('button', { name: 'Rows' }).click();
  await page.getByRole('menuitem', { name: '100' }).click();
  // The expected total comes straight from the journal, independently of how the report groups the
  // calls.
  const inbound = listCalls(cloud).filter(({ origin }) => origin === 'incoming').length;
  // Groups stay closed here. Opened ones would list their inner rows as well, and the same calls
  // would be counted twice.
  const sumUp = async () => {
    const rows = await readRows(page, 'Call volume');
    return rows.reduce((sum, { Inbound }) => sum + Number(Inbound), 0);
  };
  const breakdowns = [
    ['Hour'],
    ['Hour of day', 'Week'],
    ['Business number'],
    ['Campaign', 'Day'],
    ['Workgroup', 'Employee'],
  ] as const;
  // The second name is undefined for breakdowns with a single level.
  for (const [primary, secondary] of breakdowns) {
    await breakDown(page, primary, secondary);
    await expect.poll(sumUp, primary).toBe(inbound);
  }
});
