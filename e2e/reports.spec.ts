import { type Page } from '@playwright/test';
import { listClients } from './clients.ts';
import { expect, test } from './page.ts';
import {
  choosePeriod,
  entries,
  openReport,
  readRows,
  type ReportName,
  results,
  toggle,
} from './reports.ts';
import { card, press, softphone, waitForLine } from './softphone.ts';

const businessNumber = '+15125550100';
const search = (page: Page) => page.locator('app-report-search-bar').getByRole('searchbox');
const searchFor = async (page: Page, kind: string) => {
  await page.locator('app-report-search-bar').getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('menuitemradio', { name: kind }).click();
};

test('a call on the softphone and a message stand in the logs as in the thread', async ({
  page,
  cloud,
  logIn,
}) => {
  const [client] = listClients(cloud);
  const { guid: userGuid, firstName } = await logIn();
  await openReport(page, 'Call log');
  await expect(results(page, 'Call log')).toBeVisible();
  await waitForLine(cloud);
  cloud.telephony.placeCall({ userGuid, from: client.phone, businessNumber });
  await press(page, 'Answer');
  await expect(card(page)).toContainText('00:03');
  await press(page, 'Hang up');
  await expect(softphone(page).getByRole('button', { name: 'Dial pad' })).toBeVisible();
  const text = 'Thank you for the call';
  cloud.control.receiveMessage({ from: client.phone, to: businessNumber, text });

  await page.goto(
    `${cloud.address}/ContactCenter/#/agent?interactionTab=Clients&interactionId=${client.id}`,
  );
  const call = page.locator('app-communication-item').filter({ hasText: 'Accepted' }).last();
  const duration = await call.locator('.duration').first().innerText();
  await openReport(page, 'Call log');
  await page.getByRole('button', { name: 'Refresh' }).click();
  const readFirst = async (report: ReportName) => (await readRows(page, report))[0];
  await expect
    .poll(() => readFirst('Call log'))
    .toMatchObject({
      Direction: 'Inbound',
      Result: 'Connected call',
      Contact: expect.stringContaining(client.name),
      'Call owner': expect.stringContaining(firstName),
      Total: expect.stringContaining(duration),
    });
  await openReport(page, 'Message log');
  await expect
    .poll(() => readFirst('Message log'))
    .toMatchObject({
      Contact: expect.stringContaining(client.name),
      Message: text,
    });
});

test('what is shown is what was chosen last, however late the answers come', async ({
  page,
  cloud,
  logIn,
}) => {
  const slow = cloud.control.addRule({ path: '*/requestlog', times: 2, delayInMs: 60_000 });
  await logIn();
  await openReport(page, 'Call log');
  await expect.poll(() => cloud.control.requests('*/requestlog').length).toBe(2);
  await openReport(page, 'Message log');
  await expect(results(page, 'Message log')).toBeVisible();
  await openReport(page, 'Call log');
  await page.getByRole('button', { name: 'Expand filters' }).click();
  const listDirections = async () =>
    [...new Set((await readRows(page, 'Call log')).map(({ Direction }) => Direction))].join();
  await expect.poll(listDirections).toContain(',');
  cloud.control.removeRules([slow]);

  const late = cloud.control.addRule({ path: '*/requestlog', times: 2, delayInMs: 60_000 });
  await toggle(page, 'Direction', 'Internal');
  await expect(results(page, 'Call log')).toHaveCount(0);
  await toggle(page, 'Direction', 'Internal', 'Regular outbound');
  await expect.poll(listDirections).toBe('Outbound');
  await page.getByRole('button', { name: 'Next' }).click();
  cloud.control.removeRules([late]);
  await expect(page.getByRole('spinbutton', { name: 'Jump to page' })).toHaveValue('2');
  await expect.poll(listDirections).toBe('Outbound');
  // A filter begins on the first page again.
  await toggle(page, 'Direction', 'Inbound', 'Regular outbound');
  await expect.poll(listDirections).toBe('Inbound');
  await expect(page.getByRole('spinbutton', { name: 'Jump to page' })).toHaveValue('1');
});

test('a search finds calls by client, note and trace id, also in a hidden column', async ({
  page,
  cloud,
  logIn,
}) => {
  const { journal } = cloud.scenario;
  const number = '+17375558020';
  const since = Date.now() - 5 * 24 * 3_600_000;
  const calls = journal
    .withClient(number)
    .filter(({ kind, at }) => kind === 'call' && at.getTime() > since);
  await page.setViewportSize({ width: 1900, height: 1080 });
  await logIn();
  await openReport(page, 'Call log');
  await expect(results(page, 'Call log')).toBeVisible();
  await search(page).fill('Ravenscroft');
  await expect(entries(page, calls.length)).toBeVisible();
  await search(page).fill('Ravenscraft');
  await expect(page.getByText('No matching entries')).toBeVisible();
  await search(page).press('ControlOrMeta+a');
  await search(page).pressSequentially('737 555 8020');
  await expect(entries(page, calls.length)).toBeVisible();
  const [{ 'Trace ID': traceId = '' } = {}] = await readRows(page, 'Call log');

  await searchFor(page, 'Trace ID');
  await search(page).fill(traceId);
  await expect(entries(page, 1)).toBeVisible();
  await expect(results(page, 'Call log')).toContainText(traceId);

  await toggle(page, 'Columns', 'Note');
  await expect(page.getByRole('columnheader', { name: 'Note' })).toHaveCount(0);
  await searchFor(page, 'Note');
  await search(page).fill('that call the caretaker');
  await expect(entries(page, 1)).toBeVisible();
  await expect(page.getByRole('columnheader', { name: 'Note' })).toBeVisible();
  await expect(results(page, 'Call log').locator('mark')).toHaveText('that call the caretaker');
});

test('a view survives a restart, with its days in the chosen time zone', async ({
  page,
  logIn,
}) => {
  await logIn();
  await openReport(page, 'Call log');
  await expect(results(page, 'Call log')).toBeVisible();
  await choosePeriod(page, 'Yesterday');
  await toggle(page, 'Columns', 'Workgroup');
  await expect(page.getByRole('columnheader', { name: 'Workgroup' })).toBeVisible();
  const legend = await page.getByText(/entries on/).innerText();
  await page.reload();
  await expect(page.getByText(legend)).toBeVisible();
  await expect(page.getByRole('columnheader', { name: 'Workgroup' })).toBeVisible();
});

test('a refused export says so, and a file waits on every page until it is fetched', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openReport(page, 'Call volume');
  await expect(results(page, 'Call volume')).toBeVisible();
  const exportIt = () => page.getByRole('button', { name: 'CSV' }).click();
  const rule = cloud.control.addRule({ path: '*/csv', answer: { status: 429 } });
  await exportIt();
  await expect(page.getByText('Too many requests while exporting report.')).toBeVisible();
  cloud.control.removeRules([rule]);

  await exportIt();
  await page.getByRole('button', { name: 'Workspace' }).click();
  await page.getByRole('menuitem', { name: 'Agent' }).click();
  const fetchFile = async () => {
    const download = page.waitForEvent('download');
    await page.getByRole('button', { name: 'Download' }).click();
    return (await download).suggestedFilename();
  };
  expect(await fetchFile()).toBe('Call volume.csv');
  await openReport(page, 'Message log');
  await expect(results(page, 'Message log')).toBeVisible();
  await exportIt();
  await expect(page.getByText('Your report is ready!')).toHaveCount(1);
  expect(await fetchFile()).toBe('Message log.csv');
});

test('reports come back after dispositions, campaigns or their own file have failed', async ({
  page,
  cloud,
  logIn,
}) => {
  const profiles = cloud.control.addRule({ path: '*/reports.json', answer: { status: 500 } });
  await logIn();
  await page.getByRole('navigation').getByRole('link', { name: 'Reports' }).click();
  await expect(page.getByText('Cannot load data.')).toBeVisible();
  cloud.control.removeRules([profiles]);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(results(page, 'Call log')).toBeVisible();

  const dispositions = cloud.control.addRule({
    path: '/v4/autodialer/dispositions/*',
    answer: { status: 500 },
  });
  await page.reload();
  await openReport(page, 'Dispositions');
  await expect(results(page, 'Dispositions').getByRole('columnheader')).toHaveText(['Employee']);
  cloud.control.removeRules([dispositions]);
  await expect(page.getByRole('columnheader', { name: 'Call to self' })).toBeVisible();

  cloud.control.addRule({ path: '/v4/autodialer', answer: { status: 500 } });
  await page.reload();
  await openReport(page, 'Campaigns');
  await expect(results(page, 'Campaigns')).toContainText('Winter furnace check');
});

for (const { reports, tabs } of [
  { reports: ['viewBasic'], tabs: ['Call log', 'Message log', 'Campaigns', 'Dispositions'] },
  { reports: ['none'], tabs: [] },
] as const) {
  test(`a user with the rights "${reports.join()}" has ${tabs.length} reports`, async ({
    page,
    cloud,
    logIn,
  }) => {
    const role = cloud.scenario.roles.get('TenantManager');
    if (role) cloud.scenario.roles.set(role.id, { ...role, reports: [...reports] });
    await logIn('TenantManager');
    if (tabs.length === 0) {
      await page.goto(`${cloud.address}/ContactCenter/#/reports/callLog`);
      await expect(page).not.toHaveURL(/reports/);
      await expect(page.getByRole('link', { name: 'Reports' })).toHaveCount(0);
      return;
    }
    await openReport(page, 'Call log');
    await expect(results(page, 'Call log')).toBeVisible();
    await expect(page.getByRole('tab')).toHaveText([...tabs]);
    await expect(page.getByRole('button', { name: 'CSV' })).toHaveCount(0);
  });
}
