/*
 * Drives the supervisor page in a browser against a simulated cloud, and checks both what the page
 * shows and what happens on the simulated calls. A typical test logs in, waits for the telephone
 * line, opens the page and only then picks a call from the scenario's journal. It clicks a button
 * in the row with the agent's name, then polls the same call object until the cloud has recorded
 * the supervision. Where the mode alone proves too little, a test also reads sound levels, which
 * show who can hear whom.
 */
import type { Locator, Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { findTwoClients } from './clients.ts';
import { expect, test } from './page.ts';
import { press, softphone, waitForLine } from './softphone.ts';

/**
 * The outer key is the party that hears, the inner key the party that is heard. So
 * `heard[client][extension]` is how loudly the client hears that extension.
 */
type Heard = Record<string, Record<string, number>>;
/**
 * Levels are compared with a strict `>`, so a level of exactly 0.02 still counts as silence.
 */
const audible = 0.02;

/**
 * Waits for the dashboard, so that a caller doesn't search for rows while the former page is still
 * open. Tests also call this a second time, to return after answering a call.
 */
const openPage = async (page: Page) => {
  await page.getByRole('button', { name: 'Workspace' }).click();
  await page.getByRole('menuitem', { name: 'Supervisor' }).click();
  await expect(page.locator('app-realtime-dashboard-widget')).toBeVisible();
};
/** Returns the calls with only one agent and one client. */
const findPlainCalls = (cloud: Cloud) =>
  cloud.scenario.journal
    .liveCalls()
    .filter(
      ({ state, origin, agents, outsiders, supervisors }) =>
        state === 'connected' &&
        origin !== 'outcamp' &&
        agents.length === 1 &&
        !outsiders.length &&
        !supervisors.length,
    )
    .map((call) => {
      // The filter above leaves exactly one agent, so the fallback only satisfies the type check.
      // A guid that the scenario doesn't know ends in the error below.
      const agent = cloud.scenario.users.get(call.agents[0]?.guid ?? '');
      if (!agent) throw new Error(`Nobody is on the call ${call.guid}`);
      // Passes on the journal's call object itself, not a copy. Tests rely on this when they poll
      // `supervisors` or set `state` later.
      return { call, agentName: `${agent.firstName} ${agent.lastName}` };
    });
/**
 * A locator searches again at each use, so a row found once can still be used after the page has
 * rendered it anew. The text only has to contain the name, so two agents with the same name would
 * make a click fail.
 */
const findRow = (page: Page, agentName: string): Locator =>
  page.locator('app-realtime-call-item', { hasText: agentName });
/**
 * Without `exact`, a role's name matches as a part and in any case, so "Listen" would also find a
 * button called "Listening".
 */
const act = async (row: Locator, name: string) => {
  await row.hover();
  await row.getByRole('button', { name, exact: true }).click();
};
/**
 * One audible party is enough. Missing levels count as silence, so a poll can start before the
 * connection exists.
 */
const hasSound = (levels: Record<string, number> = {}) =>
  Object.values(levels).some((level) => level > audible);
/**
 * Takes a new measurement at each call, so callers must call it again inside a poll. The tests
 * look for the client's levels in entry 0, and read entry 1 only after a supervisor has joined.
 */
const listen = (cloud: Cloud, guid: string): Heard[] =>
  cloud.telephony.listen(guid).map(({ heard }) => heard);

// Each step starts from the state that the step before has left: listen, barge in, change to the
// second call, leave, and intercept. The steps can't be reordered or run alone.
test('a supervisor listens to a call, joins it, and changes to another call', async ({
  page,
  cloud,
  logIn,
}) => {
  const supervisor = await logIn();
  await waitForLine(cloud);
  await openPage(page);
  const [first, second] = findPlainCalls(cloud);
  if (!first || !second) throw new Error('Too few people talk with clients');
  // After this message, the call is no longer the client's latest event.
  const text = 'Here is the photo';
  cloud.control.receiveMessage({ from: second.call.clientNumber, to: '+15125550100', text });
  // Joins the modes of all supervisors on the call: nobody gives '', and two would give
  // 'Spy,BargeIn'. Comparing with one mode therefore also proves that there is only one
  // supervisor.
  const findMode = ({ call }: typeof first) => call.supervisors.map(({ mode }) => mode).join();
  const thread = page.locator('app-communication-thread');

  const row = findRow(page, first.agentName);
  await act(row, 'Listen');
  await expect(thread).toBeVisible();
  await expect.poll(() => findMode(first)).toBe('Spy');
  // The mode is only the cloud's record. This checks that sound really arrives.
  await expect.poll(() => hasSound(listen(cloud, first.call.guid)[1]?.['agent'])).toBe(true);
  const client = first.call.clientNumber;
  // Asks whether the client hears the supervisor, which must be false while listening and true
  // after "Barge". A missing entry counts as level 0.
  const isSupervisorHeard = () =>
    (listen(cloud, first.call.guid)[0]?.[client]?.[supervisor.extension] ?? 0) > audible;
  // A single check is enough here, because the poll above has already found sound for the
  // supervisor. Any earlier, silence would prove nothing.
  expect(isSupervisorHeard()).toBe(false);

  await act(row, 'Barge');
  await expect.poll(() => findMode(first)).toBe('BargeIn');
  await expect.poll(isSupervisorHeard).toBe(true);
  await expect(row.getByRole('button', { name: 'Barge' })).toHaveAttribute('aria-pressed', 'true');
  await expect(thread).toBeVisible();

  const listenToSecond = findRow(page, second.agentName).getByRole('button', { name: 'Listen' });
  // Uses the keyboard instead of `act`, because the focus is checked below. It must stay on this
  // button while the page changes from one call to the other.
  await listenToSecond.press('Enter');
  await expect.poll(() => findMode(second)).toBe('Spy');
  await expect(listenToSecond).toBeFocused();
  // Needs no poll: once the second call has its supervisor, the first must already have lost it.
  // The next line checks that leaving didn't end the client's talk with the agent.
  expect(findMode(first)).toBe('');
  expect(first.call.state).toBe('connected');
  await expect(thread).toBeVisible();

  // Ends the supervision, so that the interception below starts without one.
  await press(page, 'Leave call');
  await expect(thread).toBeHidden();

  await act(findRow(page, second.agentName), 'Intercept');
  await expect(page).toHaveURL(/#\/agent/);
  // After the interception, the supervisor's voice is expected under `agent`, no longer under the
  // extension as in `isSupervisorHeard`.
  const isClientServed = () =>
    (listen(cloud, second.call.guid)[0]?.[second.call.clientNumber]?.['agent'] ?? 0) > audible;
  await expect.poll(isClientServed).toBe(true);
});

test('"Listen" doesn’t interrupt a supervisor’s own call', async ({ page, cloud, logIn }) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  await openPage(page);
  const from = '+15125558001';
  const guid = cloud.telephony.placeCall({ userGuid, from, businessNumber: '+15125550100' });
  await press(page, 'Answer');
  // Must be true before the click on "Listen". Only then does the same check at the end show that
  // the call wasn't interrupted.
  const isHeard = () => (listen(cloud, guid)[0]?.[from]?.['agent'] ?? 0) > audible;
  await expect.poll(isHeard).toBe(true);
  await openPage(page);

  // The supervisor's own call also has one agent and one client, so `findPlainCalls` can return
  // it. The filter makes sure that "Listen" is tried on somebody else's call.
  const [other] = findPlainCalls(cloud).filter(({ call }) => call.guid !== guid);
  const row = findRow(page, other?.agentName ?? '');
  await act(row, 'Listen');
  await expect(page.getByRole('alert')).toContainText('Call in progress');
  await expect(row.getByRole('button', { name: 'Listen' })).toHaveAttribute(
    'aria-pressed',
    'false',
  );
  expect(isHeard()).toBe(true);
  await expect(softphone(page).getByRole('button', { name: 'Hang up' })).toBeEnabled();
});

for (const action of ['Listen', 'Intercept']) {
  test(`${action}: a refused supervision shows an error and opens no client`, async ({
    page,
    cloud,
    logIn,
  }) => {
    await logIn();
    await waitForLine(cloud);
    await openPage(page);
    const [plainCall] = findPlainCalls(cloud);
    if (!plainCall) throw new Error('Nobody talks with a client');
    const row = findRow(page, plainCall.agentName);
    // Waits until the row is there, so the page has loaded the call as connected before its state
    // changes. If the state changed first, the page could load a held call, whose buttons are
    // disabled.
    await row.hover();
    // `stepCall` wouldn't work here, because it also informs the page, which then disables
    // "Listen".
    plainCall.call.state = 'hold'; // The page doesn't know about this change yet.
    await act(row, action);
    await expect(page.getByRole('alert')).toContainText('Something went wrong');
    await expect(page.locator('app-communication-thread')).toBeHidden();
    // The button must not stay disabled after the refusal, so that the supervisor can try again.
    await expect(row.getByRole('button', { name: action })).toBeEnabled();
  });
}

test('answering a call while listening opens the caller and ends the supervision', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await waitForLine(cloud);
  await openPage(page);
  const [{ name, phone: from }] = findTwoClients(cloud);
  // Skips a call with the same client. Otherwise the history of the later caller would already be
  // open, and the checks below would prove nothing.
  const [plainCall] = findPlainCalls(cloud).filter(({ call }) => call.clientNumber !== from);
  const row = findRow(page, plainCall?.agentName ?? '');
  await act(row, 'Listen');
  // The supervision must exist before the new call arrives, because "Hang up & Answer" is about
  // ending one and accepting the other.
  await expect.poll(() => plainCall?.call.supervisors).toHaveLength(1);
  cloud.telephony.placeCall({ userGuid, from, businessNumber: '+15125550100' });
  await press(page, 'Hang up & Answer');
  await expect(page.getByPlaceholder(`Write a message to ${name}`)).toBeVisible();
  await expect(page.locator('app-contact-info')).toContainText(name);

  await openPage(page);
  await expect(row.getByRole('button', { name: 'Listen' })).toHaveAttribute(
    'aria-pressed',
    'false',
  );
  await expect(page.locator('app-communication-thread')).toBeHidden();
});

test('after a supervision, the history stays open until unsent files are sent', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await waitForLine(cloud);
  await openPage(page);
  const [plainCall] = findPlainCalls(cloud);
  await act(findRow(page, plainCall?.agentName ?? ''), 'Listen');
  const thread = page.locator('app-communication-thread');
  // The file exists only in memory. It is attached here but not sent until the click on "Send".
  const file = { name: 'plan.png', mimeType: 'image/png', buffer: Buffer.from('plan') };
  await thread.locator('input[type=file]').setInputFiles(file);
  await expect(thread).toContainText('1 of 10 attachments');
  // Leaving a call normally hides the thread, as the first test shows. Here the unsent attachment
  // must keep it open, and still be there after "Go back".
  await press(page, 'Leave call');
  await page.getByRole('button', { name: 'Go back' }).click();
  await expect(thread).toContainText('1 of 10 attachments');
  await thread.getByRole('button', { name: 'Send', exact: true }).click();
  // Nobody presses "Leave call" again: sending the files is what closes the thread. The check
  // below makes sure that they were sent once, not twice.
  await expect(thread).toBeHidden();
  expect(cloud.control.requests('*/send')).toHaveLength(1);
});

test("a supervisor filters the agents on the board and changes an agent's status", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  const running = [...cloud.scenario.dialer.campaigns.values()].filter(
    ({ state }) => state === 'Running',
  );
  const [campaign] = running;
  if (!campaign) throw new Error('No campaign is running');
  await waitForLine(cloud);
  await openPage(page);
  await page.getByRole('tab', { name: 'Statuses' }).click();
  const tiles = page.locator('app-agent-statuses-item');
  await page
    .locator('app-dropdown-filter')
    .first()
    .getByRole('button', { name: 'Campaign' })
    .click();
  const popup = page.getByRole('dialog', { name: 'Campaign' });
  await popup.getByRole('checkbox', { name: campaign.uniqueName }).click();
  await popup.getByRole('button', { name: 'Apply' }).click();
  // The board must show one tile for each agent of the campaign, so this length is the expected
  // count before and after the reload.
  const agents = campaign.generalSettings.agents ?? [];
  await expect(tiles).toHaveCount(agents.length);

  // The selected agents must be kept, even if the campaigns load much later than the page.
  cloud.control.addRule({ path: '*ampaigns*', delayInMs: 3000 });
  await page.reload();
  await expect(tiles).toHaveCount(agents.length);

  const guids = agents.map(({ userGuid }) => userGuid);
  const listShared = ({ memberGuids }: { memberGuids: string[] }) =>
    guids.filter((guid) => memberGuids.includes(guid));
  // Looks for a group that has some of the campaign's agents, but not all. With agents a, b and c,
  // a group with a and b reduces three tiles to two. A group with all three would change nothing,
  // so the test couldn't tell whether the filter works.
  const group = cloud.scenario.workgroups.find((candidate) => {
    const { length } = listShared(candidate);
    return length > 0 && length < guids.length;
  });
  if (!group) throw new Error('No workgroup has some of the agents');
  const shared = listShared(group);
  const choose = async (filter: string, option: string) => {
    await page.getByRole('button', { name: filter, exact: true }).click();
    const dialog = page.getByRole('dialog', { name: filter });
    await dialog.getByRole('checkbox', { name: option }).click();
    await dialog.getByRole('button', { name: 'Apply' }).click();
  };
  await choose('Workgroup', group.name);
  // The filters add up: the campaign is still selected, so only agents who are in both remain, not
  // the whole workgroup.
  await expect(tiles).toHaveCount(shared.length);
  const agent = cloud.scenario.users.get(shared[0] ?? '');
  await choose('Employee', `${agent?.firstName} ${agent?.lastName}`);
  await expect(tiles).toHaveCount(1);

  await tiles.first().getByRole('button').click();
  const card = page.locator('app-user-status-card');
  await expect(card.getByRole('tab', { name: 'Campaigns' })).toBeVisible();
  // The label also contains the current status, which the test doesn't know, so the pattern only
  // fixes its start.
  await card.getByRole('button', { name: /^Status: / }).click();
  await page.getByRole('menuitem', { name: 'Do not disturb' }).click();
  await expect(tiles.first()).toContainText('Do not disturb');
});

test('a row shows the changes of its call, and the page warns when it gets no events', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  await openPage(page);
  const [plainCall] = findPlainCalls(cloud);
  // The coach must be somebody else, because the test checks how another person's supervision
  // changes this supervisor's buttons.
  const coach = [...cloud.scenario.users.values()].find(
    ({ guid, roleId }) => guid !== userGuid && roleId === 'TenantAdmin',
  );
  if (!plainCall || !coach) throw new Error('Too few people work here');
  const { guid } = plainCall.call;
  const row = findRow(page, plainCall.agentName);
  const count = page.getByRole('tab', { name: /^Calls/ });
  // The number is read only once below, so it must have appeared by then.
  await expect(count).toHaveText(/\d/);
  // Keeps only the digits of the tab's label: "Calls 12" becomes 12.
  const before = Number((await count.textContent())?.replace(/\D/g, ''));

  // Somebody else now coaches the agent, so "Coach" is blocked, but listening is still possible.
  cloud.telephony.attendCall({ guid, supervisorGuid: coach.guid, mode: 'Whisper' });
  await expect(row.getByRole('button', { name: 'Coach' })).toBeDisabled();
  await expect(row.getByRole('button', { name: 'Listen' })).toBeEnabled();
  cloud.control.stepCall({ guid, step: 'hold' });
  await expect(row.getByRole('button', { name: 'Listen' })).toBeDisabled();
  cloud.control.stepCall({ guid, step: 'unhold' });
  await expect(row.getByRole('button', { name: 'Listen' })).toBeEnabled();
  // Puts the focus on a button that is about to disappear with its row. The focus must then move
  // to the panel, so that a keyboard user doesn't lose the place.
  await row.getByRole('button', { name: 'Listen' }).focus();
  cloud.control.stepCall({ guid, step: 'completed' });
  await expect(row).toBeHidden();
  await expect(page.getByRole('tabpanel', { name: 'Calls' })).toBeFocused();
  // Holds only if no other call starts or ends during the test.
  await expect(count).toContainText(String(before - 1));

  // No later line undoes this, so "Refresh" alone must bring the data back.
  cloud.control.changeRealtime('fail');
  const notice = page.getByText('Real-time data unavailable since');
  await expect(notice).toBeVisible();
  await page.getByRole('button', { name: 'Refresh' }).click();
  await expect(notice).toBeHidden();
  await expect(page.locator('app-realtime-call-item').first()).toBeVisible();
});

test("failed data can be loaded again, and the error isn't shown to the next agent", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  const calls = '*/realtime/calls';
  // Keeps the rule, so that it can be removed later without touching the others. It has no
  // `times`, so the calls fail until then.
  const failure = cloud.control.addRule({ path: calls, answer: { status: 500 } });
  // Fails only once, so "Try again" succeeds for the first agent.
  cloud.control.addRule({ path: '*/getAccessSettings', times: 1, answer: { status: 500 } });
  // Forces a full page load. Otherwise the page would keep the calls that it has loaded.
  await page.goto('about:blank');
  await page.goto(`${cloud.address}/ContactCenter/#/supervisor`);
  const dashboard = page.locator('app-realtime-dashboard-widget');
  await expect(dashboard.getByRole('alert')).toContainText('Cannot load data.');
  await dashboard.getByRole('tab', { name: 'Statuses' }).click();
  const tiles = page.locator('app-agent-statuses-item');
  const numbers = page.getByRole('tab', { name: 'Numbers' });
  await tiles.first().getByRole('button').click();
  await numbers.click();
  const card = page.locator('app-agent-information');
  await card.getByRole('button', { name: 'Try again' }).click();
  await expect(numbers).toHaveText(/Numbers\s*\d/);
  // The second agent must show a number at once, without the error of the first one.
  await tiles.nth(1).getByRole('button').click();
  await expect(numbers).toHaveText(/Numbers\s*\d/);

  await dashboard.getByRole('tab', { name: /^Calls/ }).click();
  await expect(dashboard.getByRole('alert')).toBeVisible();
  // Delays the answer, because an automatic reload could remove the button before the click.
  cloud.control.addRule({ path: calls, delayInMs: 60_000 });
  cloud.control.removeRules([failure]);
  await dashboard.getByRole('button', { name: 'Try again' }).click();
  // Ends the delay as well. The answer would otherwise take 60 seconds, longer than the 20 seconds
  // that `expect` waits.
  cloud.control.removeRules();
  await expect(page.locator('app-realtime-call-item').first()).toBeVisible();
});

test('an intercepted client stays open during and after the call', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await waitForLine(cloud);
  await openPage(page);
  const [plainCall] = findPlainCalls(cloud);
  const row = findRow(page, plainCall?.agentName ?? '');
  await act(row, 'Listen');
  const editor = page.getByPlaceholder(/^Write a message to /);
  // The placeholder contains the client's name. It is read while listening, so that the checks
  // below can tell whether the same client is still open.
  const placeholder = (await editor.getAttribute('placeholder')) ?? '';
  await expect.poll(() => plainCall?.call.supervisors).toHaveLength(1);
  await act(row, 'Intercept');
  await expect(page).toHaveURL(/#\/agent$/);
  await expect(page.getByRole('tab', { name: 'My recents' })).toHaveAttribute(
    'aria-selected',
    'true',
  );
  await expect(page.getByPlaceholder(placeholder)).toBeVisible();
  await press(page, 'Hang up');
  await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();
  // A check for visibility passes at once, so without this pause it would miss a client that
  // closes shortly after the call.
  await page.waitForTimeout(1000);
  await expect(page.getByPlaceholder(placeholder)).toBeVisible();
});

test('"Listen" shows the client as soon as the clients have loaded', async ({
  page,
  cloud,
  logIn,
}) => {
  // Keeps the clients from loading while the supervisor chooses two calls in a row.
  cloud.control.addRule({ path: '/v4/interactions', delayInMs: 60_000 });
  await logIn();
  await waitForLine(cloud);
  await openPage(page);
  const [first, second] = findPlainCalls(cloud);
  const thread = page.locator('app-communication-thread');
  await act(findRow(page, first?.agentName ?? ''), 'Listen');
  await expect.poll(() => first?.call.supervisors).toHaveLength(1);
  await act(findRow(page, second?.agentName ?? ''), 'Listen');
  await expect.poll(() => second?.call.supervisors).toHaveLength(1);
  await expect(thread).toBeHidden();
  // Lets the clients load. The thread must then open by itself, for the second call, which was
  // chosen last.
  cloud.control.removeRules();
  await expect(thread).toBeVisible();
  // Compares only the last four digits, such as "8001" for +15125558001, so the format of the
  // field doesn't matter.
  const lastDigits = second?.call.clientNumber.slice(-4) ?? '';
  const phoneNumber = page
    .locator('app-contact-info')
    .getByRole('textbox', { name: 'Phone number' });
  await expect(phoneNumber.first()).toHaveValue(new RegExp(`${lastDigits}$`));
});

test("a manager changes the service level, and agents don't see these figures", async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid: userGuid } = await logIn();
  const strip = page.locator('app-supervisor-statistics');
  await strip.getByRole('button', { name: '15 min' }).click();
  await page.getByRole('menuitem', { name: '60 min' }).click();
  await strip.getByRole('button', { name: 'Threshold setting' }).click();
  await strip.getByRole('spinbutton').fill('45');
  await strip.getByRole('button', { name: 'Save' }).click();
  await expect(strip).toContainText(/\d%/);
  // Forgets the requests made while the settings changed, so that only those after the reload are
  // counted.
  cloud.control.forgetRequests();
  await page.reload();
  await expect(strip).toContainText(/\d%/);
  await expect(strip.getByRole('button', { name: '60 min' })).toBeVisible();
  const [request, ...others] = cloud.control.requests('*/supervisor/statistics');
  expect(request?.url).toContain('serviceLevelThreshold=45&serviceLevelPeriodInMin=60');
  // One request means that the saved settings were known before the first load. Loading with
  // default values first would cause a second request.
  expect(others).toEqual([]);

  cloud.control.changeRole({ userGuid, roleId: 'TenantAgent' });
  await page.reload();
  // Waits until the page has loaded. On a page that is still empty, the check for the hidden strip
  // would pass too early.
  await expect(softphone(page)).toBeVisible();
  await expect(strip).toBeHidden();
});
