import { randomUUID } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { type Locator, type Page } from '@playwright/test';
import { DateTime } from 'luxon';
import { parseCsv } from '../dev/cloud/http/csv.ts';
import { type Cloud } from '../dev/cloud/index.ts';
import { createCall, toCallAgent } from '../dev/cloud/scenario/calls.ts';
import { type Call, type CallAgent } from '../dev/cloud/scenario/journal.ts';
import { listClients } from './clients.ts';
import { type User } from './cloud.ts';
import { expect, test } from './page.ts';
import { card, press, softphone, waitForLine } from './softphone.ts';

const businessNumber = '+15125550100';
const header = (page: Page): Locator => page.locator('app-report-header');
const results = (page: Page): Locator => page.locator('app-results-table').getByRole('table');
const showReport = async (page: Page, path: string): Promise<void> => {
  await page.evaluate((hash) => (location.hash = hash), `#/reports/${path}`);
  await expect(results(page)).toBeVisible();
};

/** What the rows in view show, by the name of the column. */
const readRows = (page: Page): Promise<Record<string, string>[]> =>
  results(page).evaluateAll((tables) => {
    const rows = [...(tables[0]?.querySelectorAll('tr:not(.space)') ?? [])];
    const [names = [], ...lines] = rows.map((row) =>
      [...row.children].map((cell) => (cell as HTMLElement).innerText.replace(/\s+/g, ' ').trim()),
    );
    return lines.map((texts) => Object.fromEntries(texts.map((text, at) => [names[at], text])));
  });

/** Changes what is in the popup of a filter, and applies it. */
async function edit(
  page: Page,
  filter: string | Locator,
  choose: (popup: Locator) => Promise<unknown>,
): Promise<void> {
  const button =
    typeof filter === 'string'
      ? header(page).getByRole('button', { name: filter, exact: true })
      : filter.getByRole('button').first();
  await button.click();
  const popup = page.getByRole('dialog');
  await choose(popup);
  await popup.getByRole('button', { name: 'Apply' }).click();
  await expect(popup).toHaveCount(0);
}
const choosePeriod = (page: Page, preset: string): Promise<void> =>
  edit(page, header(page).locator('app-date-filter'), (popup) =>
    popup.getByRole('button', { name: preset, exact: true }).click(),
  );
const toggle = (page: Page, filter: string, ...choices: string[]): Promise<void> =>
  edit(page, filter, async (popup) => {
    for (const name of choices) {
      await popup.getByRole('checkbox', { name, exact: true }).first().click();
    }
  });
const breakDown = (page: Page, primary: string, secondary = 'None'): Promise<void> =>
  edit(page, header(page).locator('app-breakdown-filter'), async (popup) => {
    for (const [rank, name] of Object.entries({ Primary: primary, Secondary: secondary })) {
      const list = popup.getByRole('radiogroup', { name: `${rank} breakdown` });
      await list.getByRole('radio', { name, exact: true }).check();
    }
  });

test('a call on the softphone and a message stand in the logs as in the thread', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = listClients(cloud);
  const { guid: userGuid, firstName } = await logIn();
  await waitForLine(cloud);
  cloud.telephony.placeCall({ userGuid, from: client.phone, businessNumber });
  await press(page, 'Answer');
  await expect(card(page)).toContainText('00:03');
  await press(page, 'Hang up');
  await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();
  const items = page.locator('app-communication-item');
  const duration = items.filter({ hasText: 'Accepted' }).last().locator('.duration').first();
  await expect(duration).toBeVisible();
  const seconds = await duration.innerText();

  await showReport(page, 'callLog');
  const readFirst = async () => (await readRows(page))[0];
  await expect.poll(readFirst).toMatchObject({
    Direction: 'Inbound',
    Result: 'Connected call',
    Contact: expect.stringContaining(client.name),
    'Call owner': expect.stringContaining(firstName),
    Total: expect.stringContaining(seconds),
  });
  await showReport(page, 'messageLog');
  await expect.poll(readFirst).toHaveProperty('Message');
  const text = 'Thank you for the call';
  cloud.control.receiveMessage({ from: client.phone, to: businessNumber, text });
  await page.getByRole('button', { name: 'Refresh' }).click();
  await expect
    .poll(readFirst)
    .toMatchObject({ Contact: expect.stringContaining(client.name), Message: text });
});

const yesterdayAt = (hour: number): Date =>
  DateTime.now()
    .setZone('America/Chicago')
    .minus({ days: 1 })
    .startOf('day')
    .set({ hour })
    .toJSDate();

/** Writes a call of yesterday into the history; without a talk nobody has answered it. */
function remember({ scenario }: Cloud, hour: number, talkedFor: number, known: Partial<Call>) {
  const at = yesterdayAt(hour);
  const answeredAt = new Date(at.getTime() + 8000);
  const call = createCall({
    origin: 'incoming',
    clientNumber: '+12105551000',
    businessNumber,
    state: 'completed',
    outcome: talkedFor > 0 ? 'connected' : 'missed',
    at,
    answeredAt: talkedFor > 0 ? answeredAt : null,
    endedAt: new Date(answeredAt.getTime() + talkedFor * 1000),
    ...known,
  });
  scenario.journal.put(call);
}

/** A new colleague had three calls of their own, and was asked about one of somebody else's. */
function fillDay(cloud: Cloud): User {
  const { users } = cloud.scenario;
  const other = [...users.values()][20];
  if (!other) throw new Error('The company is too small');
  const name = { firstName: 'Wanda', lastName: 'Truitt', email: 'wanda@cedarfinch.example' };
  const wanda = { ...other, ...name, id: 9001, guid: randomUUID(), extension: '990' };
  users.set(wanda.guid, wanda);
  const toAgent = ({ guid }: User, known: Partial<CallAgent> = {}): CallAgent => ({
    ...toCallAgent(guid, true),
    hasLeft: true,
    ...known,
  });
  const times = { greeting: 3, preview: 0, hold: 60, transfer: 0, wrapUp: 0 };
  const joinedAt = new Date(yesterdayAt(12).getTime() + 60_000);
  const leftAt = new Date(joinedAt.getTime() + 40_000);
  remember(cloud, 9, 100, { agents: [toAgent(wanda)] });
  remember(cloud, 10, 300, { agents: [toAgent(wanda)], origin: 'outgoing', times });
  remember(cloud, 11, 0, { agents: [toAgent(wanda, { wasConnected: false })] });
  remember(cloud, 12, 200, {
    agents: [toAgent(other), toAgent(wanda, { role: 'consultant', joinedAt, leftAt })],
  });
  return wanda;
}

test('the calls of one employee on one day are the same in the log, in both analyses and in the file', async ({
  page,
  cloud,
  logIn,
}) => {
  const { guid } = fillDay(cloud);
  await page.setViewportSize({ width: 1900, height: 1080 });
  await logIn();
  await showReport(page, `callLog?employee=${guid}`);
  await choosePeriod(page, 'Yesterday');
  await toggle(page, 'Columns', 'Talk', 'Hold');
  const talks = async () => (await readRows(page)).map(({ Talk, Hold }) => [Talk, Hold]);
  await expect.poll(talks).toEqual([
    ['00:03:20', '00:00:00'],
    ['00:00:00', '00:00:00'],
    ['00:04:00', '00:01:00'],
    ['00:01:40', '00:00:00'],
  ]);

  await showReport(page, `call-volume?employee=${guid}`);
  await choosePeriod(page, 'Yesterday');
  await toggle(page, 'Columns', 'Talk time');
  const figures = expect.objectContaining({
    Inbound: '3',
    Outbound: '1',
    'Inb. connected': '2 66.67%',
    'Out. connected': '1 100%',
    'Inb. missed': '1 33.33%',
    // 100 and 240 seconds, and 40 as a consultant.
    'Talk time': '00:06:20',
  });
  await expect.poll(() => readRows(page)).toEqual([figures]);
  await breakDown(page, 'Day');
  await expect.poll(() => readRows(page)).toEqual([figures]);
  await breakDown(page, 'Employee', 'Day');
  await results(page).getByRole('button', { name: 'Details' }).click();
  await expect.poll(() => readRows(page)).toEqual([figures, figures]);

  await page.getByRole('button', { name: 'CSV' }).click();
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Download' }).click();
  const file = await download;
  const [names = [], ...lines] = parseCsv(await readFile(await file.path(), 'utf8'));
  for (const [name, value] of Object.entries({ InboundConnected: '2', TalkTime: '380' })) {
    expect(lines.map((line) => line[names.indexOf(name)])).toEqual([value, value]);
  }

  await showReport(page, `team-productivity?employee=${guid}`);
  await choosePeriod(page, 'Yesterday');
  // With the minute on hold.
  const onCall = expect.objectContaining({ 'On a call': '00:07:20' });
  await expect.poll(() => readRows(page)).toEqual([onCall]);
});

test('call volume has the same sum by whatever it is broken down', async ({
  page,
  cloud,
  logIn,
}) => {
  // So high that every row is drawn.
  await page.setViewportSize({ width: 1900, height: 6000 });
  await logIn();
  await showReport(page, 'call-volume');
  await page.getByRole('button', { name: 'Rows' }).click();
  await page.getByRole('menuitem', { name: '100' }).click();
  const since = DateTime.now().setZone('America/Chicago').startOf('day').minus({ days: 6 });
  const inbound = cloud.scenario.journal
    .all()
    .filter((entry) => entry.kind === 'call' && entry.state === 'completed')
    .filter(({ origin, at }) => origin === 'incoming' && at >= since.toJSDate()).length;
  const sumUp = async () =>
    (await readRows(page)).reduce((sum, { Inbound }) => sum + Number(Inbound), 0);
  const breakdowns = [
    ['Hour'],
    ['Hour of day', 'Week'],
    ['Business number'],
    ['Campaign', 'Day'],
    ['Workgroup', 'Employee'],
  ] as const;
  for (const [primary, secondary] of breakdowns) {
    await breakDown(page, primary, secondary);
    await expect.poll(sumUp, primary).toBe(inbound);
  }
});

test('a filter that was changed again is not undone by its late answer', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await showReport(page, 'callLog');
  await page.getByRole('button', { name: 'Expand filters' }).click();
  const late = cloud.control.addRule({ path: '*/requestlog', times: 2, delayInMs: 60_000 });
  await toggle(page, 'Direction', 'Internal');
  await expect(results(page)).toHaveCount(0);
  await toggle(page, 'Direction', 'Internal', 'Regular outbound');
  const listDirections = async () =>
    [...new Set((await readRows(page)).map(({ Direction }) => Direction))].join();
  await expect.poll(listDirections).toBe('Outbound');
  await page.getByRole('button', { name: 'Next' }).click();
  cloud.control.removeRules([late]);
  const place = page.getByRole('spinbutton', { name: 'Jump to page' });
  await expect(place).toHaveValue('2');
  await expect.poll(listDirections).toBe('Outbound');
  await toggle(page, 'Direction', 'Inbound', 'Regular outbound');
  await expect.poll(listDirections).toBe('Inbound');
  await expect(place).toHaveValue('1');
});

test('a status and an outcome that are new have columns at once', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await showReport(page, 'team-productivity');
  const { statuses, events } = cloud.scenario;
  const lunch = statuses.catalog.find(({ name }) => name === 'Lunch');
  if (!lunch) throw new Error('Nobody has lunch');
  const siesta = { ...lunch, id: randomUUID(), name: 'Siesta: long', orderIndex: 90 };
  Object.assign(statuses, { updatedAt: new Date(), catalog: [...statuses.catalog, siesta] });
  events.emit('statusCatalog');
  await expect(page.getByRole('columnheader', { name: 'Siesta long' })).toBeVisible();

  await showReport(page, 'dispositions');
  const outcome = page.getByRole('columnheader', { name: 'Wants a visit' });
  await expect(outcome).toHaveCount(0);
  const campaign = [...cloud.scenario.dialer.campaigns.values()].find(
    ({ state }) => state === 'Ready',
  );
  await page.evaluate((id) => (location.hash = `#/dialer/campaigns/${id}`), campaign?.campaignId);
  await page.getByRole('button', { name: 'Dialer settings', exact: true }).click();
  await page.getByRole('button', { name: 'Add agent disposition' }).click();
  const field = page.locator('app-disposition').last().getByRole('textbox');
  await field.fill('Wants a visit');
  await field.press('Enter');
  await expect
    .poll(() => cloud.scenario.dialer.agentDispositions.at(-1)?.name)
    .toBe('Wants a visit');
  await page.evaluate(() => (location.hash = '#/reports/dispositions'));
  await expect(outcome).toBeAttached();
});
