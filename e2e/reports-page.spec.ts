/*
 * These tests check how the reports page behaves when answers are late, refused, incomplete or
 * missing, and which reports a role may open. Rules added to the simulated cloud delay, change or
 * refuse answers for a path until they are removed, so a test can decide when the page recovers.
 * The pattern is mostly the same: add a rule, cause a request, check what the page shows, remove
 * the rule and check the recovery.
 */
import type { Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { seniorAgentRoleId } from '../dev/cloud/scenario/company/custom-roles.ts';
import { expect, test } from './page.ts';
import { choosePeriod, entryCount } from './reports.ts';

/**
 * Both the call log and the message log load from this path, so one rule affects both.
 */
const logPath = '/v4/requests/requestlog';
const tab = (page: Page, name: string) => page.getByRole('tab', { name });
const results = (page: Page, report: string) => page.getByRole('table', { name: report });
const failure = (page: Page) => page.getByText('Cannot load data.');
/**
 * If only the part after # differs from the current address, `goto` doesn't load the page again.
 * Tests that need a fresh start therefore call `reload` afterwards.
 */
const open = (page: Page, cloud: Cloud, path = '') =>
  page.goto(`${cloud.address}/ContactCenter/#/reports${path}`);

test("late responses don't replace the report that the user has opened last", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  // A minute is longer than the steps below need. The answers stay pending until the rule is
  // removed, which releases them.
  const slow = cloud.control.addRule({ path: logPath, delayInMs: 60_000 });
  await open(page, cloud);
  await expect(tab(page, 'Call log')).toHaveAttribute('aria-selected', 'true');
  await expect(page.getByLabel('Loading')).toBeVisible();
  // Each log causes two requests: one for the entries and one for their number.
  await expect.poll(() => cloud.control.requests(logPath).length).toBe(2);
  await tab(page, 'Message log').click();
  // The count includes the earlier requests: two for the call log plus two for the message log.
  // Waiting for 4 ensures that both logs have answers pending before the test moves on.
  await expect.poll(() => cloud.control.requests(logPath).length).toBe(4);
  await tab(page, 'Campaigns').click();
  await expect(results(page, 'Campaigns')).toBeVisible();
  await expect(entryCount(page, 9)).toBeVisible();

  // Now the responses for both logs arrive.
  cloud.control.removeRules([slow]);
  await tab(page, 'Call volume').click();
  await expect(results(page, 'Call volume')).toBeVisible();
  // Going to page 2 shows that the table works after the late answers. The page number must not
  // carry over to the call log, which starts at 1.
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(page.getByLabel('Jump to page')).toHaveValue('2');
  await tab(page, 'Call log').click();
  await expect(results(page, 'Call log')).toBeVisible();
  await expect(page.getByLabel('Jump to page')).toHaveValue('1');
});

test('a failed load hides outdated figures, and a load without a connection is retried', async ({
  page,
  cloud,
  logIn,
}) => {
  // Matches a digit directly before "entries", so it finds the count whatever the number is.
  const amount = page.getByText(/\d entries/);
  await logIn();
  await open(page, cloud, '/call-volume');
  await expect(amount).toBeVisible();
  const refused = cloud.control.addRule({ path: '*/report', answer: { status: 413 } });
  // After a failed refresh, the old figures still match the selected period, so they stay.
  await page.getByRole('button', { name: 'Refresh' }).click();
  await expect(page.getByText('Request returned too much data')).toBeVisible();
  await expect(results(page, 'Call volume')).toBeVisible();
  // With another period, the old figures no longer match the selection. Now the table and its
  // count must vanish, unlike after the failed refresh.
  await choosePeriod(page, 'Last 180 Days');
  await expect(failure(page)).toBeVisible();
  await expect(results(page, 'Call volume')).toHaveCount(0);
  await expect(amount).toHaveCount(0);
  cloud.control.removeRules([refused]);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(results(page, 'Call volume')).toBeVisible();

  // Here the connection breaks instead of the server refusing. The difference matters at the end:
  // nobody clicks "Try again" in this part.
  const cut = cloud.control.addRule({ path: '*/report', disconnect: true });
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(failure(page)).toBeVisible();
  // The page number follows the click even though its load failed, and it can be changed back
  // while the failure is still shown.
  await expect(page.getByLabel('Jump to page')).toHaveValue('2');
  await page.getByRole('button', { name: 'Previous' }).click();
  await expect(page.getByLabel('Jump to page')).toHaveValue('1');
  await expect(failure(page)).toBeVisible();
  cloud.control.removeRules([cut]);
  // The table returns without a click, so the page itself must have repeated the load, and for the
  // page selected last.
  await expect(results(page, 'Call volume')).toBeVisible();
});

test('a log without a total number of entries has pages and can be exported', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  // Null means that the total is unknown, which differs from 0: the export stays enabled, and the
  // pages still work.
  cloud.control.addRule({ path: logPath, change: { data: { calllog: { totalCount: null } } } });
  await open(page, cloud);
  await expect(results(page, 'Call log')).toBeVisible();
  await expect(page.getByText('entries')).toHaveCount(0);
  await expect(page.getByRole('button', { name: 'CSV' })).toBeEnabled();
  await page.getByRole('button', { name: 'Next' }).click();
  // Without a total there is no last page to jump to, so a plain counter shows the page number in
  // place of the input field.
  await expect(page.locator('app-counter')).toHaveText('2');
  await expect(results(page, 'Call log')).toBeVisible();
  await page.getByRole('button', { name: 'Previous' }).click();
  await expect(page.locator('app-counter')).toHaveText('1');
});

test('reports open without missing data, and add them as soon as they are available', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  const fail = (path: string) => cloud.control.addRule({ path, answer: { status: 503 } });
  // The page may already have loaded these lists after the login. Both rules are therefore in
  // place before the reload below, which makes it ask again and fail.
  const missing = [fail('/v4/autodialer/dispositions/*'), fail('/v4/autodialer/campaigns')];
  await open(page, cloud, '/dispositions');
  await page.reload();
  await expect(results(page, 'Dispositions')).toBeVisible();
  // This column depends on the lists that fail, so it is absent while the rest of the table is
  // already shown.
  const column = page.getByRole('columnheader', { name: 'A. busy' });
  await expect(column).toHaveCount(0);
  cloud.control.removeRules(missing);
  // The long timeout leaves room for the page's own next attempt, as nothing is clicked here.
  await expect(column).toBeVisible({ timeout: 60_000 });

  // This file is intercepted in the browser, not by a rule of the cloud. The failure must remain
  // after "Try again" as long as the interception is active.
  await page.route('**/features/reports.json*', (route) => route.fulfill({ status: 503 }));
  await page.reload();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(failure(page)).toBeVisible();
  // The page also retries by itself.
  await page.unroute('**/features/reports.json*');
  await expect(results(page, 'Dispositions')).toBeVisible({ timeout: 60_000 });

  const refused = fail(logPath);
  await tab(page, 'Call log').click();
  await expect(failure(page)).toBeVisible();
  cloud.control.removeRules([refused]);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(results(page, 'Call log')).toBeVisible();
});

test('users see only the reports that their role allows', async ({ page, cloud, logIn }) => {
  const { guid } = await logIn();
  // The role changes below have to reach a page that is already open, so the test first waits for
  // its realtime connection.
  await expect.poll(() => cloud.control.realtimeClients()).toHaveLength(1);
  await open(page, cloud, '/team-productivity');
  await expect(page.getByRole('tab')).toHaveCount(6);
  const exportButton = page.getByRole('button', { name: 'CSV' });
  await expect(exportButton).toBeVisible();

  cloud.control.changeRole({ userGuid: guid, roleId: seniorAgentRoleId });
  // The tabs must change without a reload. The array requires exactly these four in this order, so
  // the two other reports are gone.
  await expect(page.getByRole('tab')).toHaveText([
    'Call log',
    'Message log',
    'Campaigns',
    'Dispositions',
  ]);
  // An address typed by hand must not open a forbidden report: it leads to the call log, which
  // this role may still see.
  await open(page, cloud, '/call-volume');
  await expect(page).toHaveURL(/reports\/callLog$/);
  await expect(results(page, 'Call log')).toBeVisible();
  await expect(exportButton).toHaveCount(0);

  // This role has no reports at all, so the link disappears and the address leads to the agent's
  // page.
  cloud.control.changeRole({ userGuid: guid, roleId: 'TenantAgent' });
  await expect(page.getByRole('link', { name: 'Reports' })).toHaveCount(0);
  await open(page, cloud, '/messageLog');
  await expect(page).toHaveURL(/#\/agent$/);
});

test('a supervisor opens the report of one agent and then resets the filter', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await page.goto(`${cloud.address}/ContactCenter/#/supervisor`);
  await page.getByRole('tab', { name: 'Statuses' }).click();
  await page.locator('app-agent-statuses-item').first().getByRole('button').click();
  const card = page.locator('app-user-status-card');
  await card.getByRole('button', { name: 'More actions' }).click();
  await page.getByRole('menuitem', { name: 'Reports' }).click();
  // The menu item opens the report already limited to the chosen agent, hence a single entry.
  await expect(entryCount(page, 1)).toBeVisible();

  await page.getByRole('button', { name: 'Reset filters' }).click();
  // The `$` requires the address to end with the report's name, so nothing of the agent's filter
  // may remain in it.
  await expect(page).toHaveURL(/team-productivity$/);
  await expect(entryCount(page, 42)).toBeVisible();
});
