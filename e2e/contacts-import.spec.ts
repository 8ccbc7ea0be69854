/*
 * Imports clients by dropping a generated CSV file on the upload zone, then checks what the page
 * reports and offers. Each test logs in and opens the zone before it drops rows, since the zone is
 * reached through the menu of the client list. Request rules stand in for a slow or failing
 * import.
 */
import type { Page } from '@playwright/test';
import { dragFile, readDownload } from './controls.ts';
import { expect, test } from './page.ts';

/**
 * Rows need the same eight columns. In "Aaliyah,,Aabye,,,13125550001,," the middle name, e-mail,
 * notes and last two phones are empty.
 */
const header = 'First Name,Middle Name,Last Name,E-mail Address,Notes,Phone 1,Phone 2,Phone 3';

const chooseOption = async (page: Page, name: string) => {
  await page.locator('app-contact-list-header app-options-menu button').click();
  await page.getByRole('menuitem', { name }).click();
};
const openZone = async (page: Page) => {
  await page.getByRole('tab', { name: 'Clients' }).click();
  await chooseOption(page, 'Import clients');
};

/** Drops a CSV file with these rows on the upload zone. */
async function dropClients(page: Page, rows: string[]): Promise<void> {
  // Values aren't quoted, so a comma inside one would shift the columns after it.
  const buffer = Buffer.from([header, ...rows].join('\n'));
  const heading = page.locator('app-contact-upload').getByRole('heading');
  const drag = await dragFile(heading, { name: 'clients.csv', buffer });
  // The heading changes while the file hovers over the zone, which shows that the page has noticed
  // the drag before the drop.
  await expect(heading).toHaveText('Drop your files here');
  await drag.drop();
}

test('an import offers the rejected rows as a file, and can be undone', async ({ page, logIn }) => {
  await logIn();
  await openZone(page);
  // The second row is rejected because 555 is too short for a phone number, hence "1 of 2".
  await dropClients(page, ['Aaliyah,,Aabye,,,13125550001,,', 'Björk,,Aabye,,,555,,']);
  await expect(page.getByText('Failed to import 1 of 2 contacts')).toBeVisible();
  // Starts waiting before the click, as a quick download could otherwise be missed. It is awaited
  // only afterwards, because awaiting it here would block the click.
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Download' }).click();
  const rejected = await readDownload(await download);
  expect(rejected).toContain('Björk');
  expect(rejected).not.toContain('Aaliyah');

  await chooseOption(page, 'Search');
  await page.getByRole('searchbox').fill('Aaliyah');
  const client = page.getByRole('listitem').filter({ hasText: 'Aaliyah Aabye' });
  await expect(client).toBeVisible();
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(page.getByText('Undo successful')).toBeVisible();
  await expect(client).toHaveCount(0);
});

test("a slow import can be cancelled, and a failed request doesn't blame the file", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openZone(page);
  const path = '*/import';
  // The delay keeps the import pending long enough to cancel it. The 503 must not reach the agent
  // as an alert after that.
  cloud.control.addRule({ path, delayInMs: 60_000, answer: { status: 503 } });
  await dropClients(page, ['Aaliyah,,Aabye,,,13125550001,,']);
  await expect(page.getByText('Importing clients')).toBeVisible();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect(page.getByText('Importing clients')).toBeHidden();
  await expect(page.getByRole('listitem').first()).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);

  // Without this, the delayed rule would still apply to the second import.
  cloud.control.removeRules();
  cloud.control.addRule({ path, answer: { status: 503 } });
  await openZone(page);
  await dropClients(page, ['Aaliyah,,Aabye,,,13125550001,,']);
  // The message is a general one, because the request failed and the rows are the same valid ones
  // as before.
  await expect(page.getByRole('alert')).toContainText('Something went wrong.');
});

test("a file that exceeds the account's limit is imported in part", async ({ page, logIn }) => {
  await logIn();
  await openZone(page);
  // Gives every row its own phone number, from 13126000000 to 13126009998, so that no two rows
  // share one.
  const rows = Array.from(
    { length: 9999 },
    (_, index) => `Row,,${index},,,1312${6000000 + index},,`,
  );
  await dropClients(page, rows);
  const dialog = page.getByRole('dialog');
  await expect(dialog).toContainText('Your import file contains 9,999 clients');
  await dialog.getByRole('button', { name: 'Proceed with import' }).click();
  // The first letter of "сlient(s)" is Cyrillic, so retyping it as a Latin "c" would stop the text
  // from matching.
  await expect(page.getByText('сlient(s) imported successfully')).toBeVisible();
});
