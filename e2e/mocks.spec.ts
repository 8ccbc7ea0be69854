/*
 * Checks the mock mode of the pages: with a flag in local storage and a service that answers with
 * errors, the reports, the dialer and the member list must still fill with rows.
 */
import { openMembers } from './members.ts';
import { expect, test } from './page.ts';
import { openReport, readRows } from './reports.ts';

test.use({ viewport: { width: 1280, height: 1000 } });

test('with mocks, the pages show data although the service refuses all requests', async ({
  page,
  cloud,
  logIn,
}) => {
  // An init script runs before the page's own scripts at navigation, so it has to be registered
  // before `logIn` opens the first page.
  await page.addInitScript(() => localStorage.setItem('useMocks', 'yes'));
  for (const path of ['/v4/autodialer/campaigns*', '/v4/requests/*', '/v4/statistics/*/report']) {
    cloud.control.addRule({ path, answer: { status: 500 } });
  }
  await logIn();

  const reports = [
    'Call log',
    'Campaigns',
    'Dispositions',
    'Call volume',
    'Team productivity',
  ] as const;
  for (const report of reports) {
    await openReport(page, report);
    // The rows may arrive after the report opens, so the count is polled until at least four
    // exist.
    await expect.poll(async () => (await readRows(page, report)).length).toBeGreaterThan(3);
  }
  await page.goto(`${cloud.address}/ContactCenter/#/dialer`);
  await expect(page.getByRole('button', { name: 'Create campaign' })).toBeVisible();
  await expect(page.getByRole('row', { name: /Sales/ }).nth(3)).toBeVisible();
  await openMembers(page);
  // Only the mocks contain members with a Gmail address.
  await page.getByRole('searchbox').fill('gmail.com');
  const invented = page.locator('app-user-list-item', { hasText: 'gmail.com' });
  await expect(invented.nth(3)).toBeVisible();
});
