/*
 * Browser tests of what users can do inside the results of a report: play and delete a voicemail
 * from its row, download the files of a message, and switch call volume to charts. The first two
 * open a report by its address and narrow it down with a search before they use a row. The third
 * changes the list of reports on its way to the page, which has to be set up before the login.
 * Small helpers at the top share the page and its results table between the tests.
 */
import type { Locator, Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { expect, test } from './page.ts';

/**
 * The report is part of the address after the "#", so it can be opened directly without using the
 * menus.
 */
const openReport = async (page: Page, cloud: Cloud, id: string): Promise<void> => {
  await page.goto(`${cloud.address}/ContactCenter/#/reports/${id}`);
};
const table = (page: Page): Locator => page.locator('app-results-table');
/**
 * The table scrolls in its own viewport element, not with the page. The target is passed as an
 * argument because the callback runs in the browser and can't see variables of the test.
 */
const scroll = (page: Page, to: { top?: number; left?: number }): Promise<void> =>
  table(page)
    .locator('.viewport')
    .evaluate((viewport, to) => viewport.scrollTo(to), to);

/** Searches the report, and waits until the number of entries has changed. */
async function search(page: Page, type: string, text: string): Promise<void> {
  // Matches "12 entries" at the end of a text as well as "12 entries on", but not "entries"
  // without a number before it.
  const entryCount = page.getByText(/\d entries( on|$)/);
  // The old count has to be read before the search starts. A search that leaves the number
  // unchanged would make the final check time out, so the text has to narrow the results.
  const previousCount = (await entryCount.textContent()) ?? '';
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('menuitemradio', { name: type }).click();
  // Choosing a type moves the focus to the search box. Waiting for it ensures that the choice has
  // taken effect before the text is entered.
  await expect(page.getByRole('searchbox')).toBeFocused();
  await page.getByRole('searchbox').fill(text);
  await expect(entryCount).not.toHaveText(previousCount);
}

test('a voicemail that is deleted in the player is marked as deleted in its row', async ({
  page,
  cloud,
  logIn,
}) => {
  // The user's name is needed at the end, where the row tells who deleted the voicemail.
  const user = await logIn();
  await openReport(page, cloud, 'callLog');
  await search(page, 'Voicemail transcription', 'water heater');
  // The locator is evaluated anew at each use, so it finds the first row again after the table has
  // been scrolled away and back.
  const record = table(page).locator('app-record-cell').first();
  await record.getByRole('button', { name: 'Read transcription' }).click();
  await expect(page.locator('.text-highlight-search')).toHaveText('water heater');
  await page.keyboard.press('Escape');
  await record.getByRole('button', { name: 'Play' }).click();

  // The browser limits the value to the end of the table. The voicemail's row is thus out of view
  // while it is deleted in the player, and the change has to show after scrolling back.
  await scroll(page, { top: 100_000 });
  const player = page.getByRole('region', { name: 'Player' });
  await player.getByRole('button', { name: 'Delete record' }).click();
  await expect(player).toHaveCount(0);
  await scroll(page, { top: 0 });
  await expect(record).toContainText('Deleted voicemail');
  await record.getByRole('button', { name: 'Who deleted the voicemail' }).click();
  await expect(page.getByRole('menu')).toContainText(`${user.firstName} ${user.lastName}`);
});

test('the files of a message can be downloaded one by one or together, and a failure shows a toast', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openReport(page, cloud, 'messageLog');
  await search(page, 'Client', 'Octavia');
  const files = table(page).getByRole('button', { name: '3 files' });
  await files.click();
  const menu = page.getByRole('menu');
  // Listens for the download before clicking, then returns the file name that the browser would
  // suggest.
  const save = async (button: Locator): Promise<string> => {
    const saved = page.waitForEvent('download');
    await button.click();
    return (await saved).suggestedFilename();
  };
  // The menu has one button for the whole message, which comes first, and one for each of the
  // three files.
  const buttons = menu.getByRole('button', { name: 'Download' });
  await expect(buttons).toHaveCount(4);
  expect(await save(buttons.first())).toBe('17375558020_attachments.zip');
  const names = [];
  // Each download is awaited before the next click, so the names are collected in the order of the
  // buttons.
  for (const button of (await buttons.all()).slice(1)) names.push(await save(button));
  expect(names).toEqual(['Invoice 2041.pdf', 'Photos of the attic.zip', 'IMG_2041.png']);

  // The menu is still open, so the failure is tested with the same button that has just worked.
  cloud.control.addRule({ path: '*/attachments*', answer: { status: 500 } });
  await buttons.first().click();
  await expect(page.getByRole('alert')).toContainText('Unable to download the MMS file.');
});

test('call volume can be shown as a chart with one or two breakdowns, also in full screen', async ({
  page,
  cloud,
  logIn,
}) => {
  // The charts exist, but no report offers them yet, so the test enables them for one report.
  await page.route('**/features/reports.json*', async (route) => {
    // The real answer is fetched and only the modes of one report are replaced, so the other
    // reports keep their settings.
    const response = await route.fetch();
    const reports: { id: string; availableModes: string[] }[] = await response.json();
    const json = reports.map((report) =>
      report.id === 'call-volume' ? { ...report, availableModes: ['table', 'chart'] } : report,
    );
    await route.fulfill({ response, json });
  });
  await logIn();
  await openReport(page, cloud, 'call-volume');
  await page.getByRole('button', { name: 'Chart', exact: true }).click();
  const chart = page.locator('app-results-chart-wrapper');
  // With one breakdown there is a single chart, in which "Auto contact" is a button.
  await expect(chart.getByRole('button', { name: 'Auto contact' })).toBeVisible();
  await expect(chart.locator('app-stacked-chart')).toHaveCount(1);

  await page.getByRole('button', { name: 'Breakdown' }).click();
  await page.getByRole('radiogroup', { name: 'Secondary' }).getByLabel('Day of week').click();
  await page.getByRole('button', { name: 'Apply' }).click();
  // With the second breakdown, "Auto contact" becomes a heading and the days become the buttons.
  // Monday can occur in several charts, so the first one is enough.
  await expect(chart.getByRole('heading', { name: 'Auto contact' })).toBeVisible();
  await expect(chart.getByRole('button', { name: 'Monday' }).first()).toBeVisible();

  const header = page.locator('app-header').getByRole('link', { name: 'Reports' });
  const isCovered = () =>
    header.evaluate((link) => {
      // Looks up the topmost element 8 pixels inside the link's upper left corner, for example at
      // (108, 28) for a link at (100, 20). If it is neither the link nor something within it, the
      // chart covers the header.
      const { x, y } = link.getBoundingClientRect();
      return !link.contains(document.elementFromPoint(x + 8, y + 8));
    });
  // Full screen mode is entered by the button and by Shift+F6, and left by Escape and by the
  // button. The header shows the state after each step.
  await chart.getByRole('button', { name: 'Full screen mode' }).click();
  await expect.poll(isCovered).toBe(true);
  await page.keyboard.press('Escape');
  await expect.poll(isCovered).toBe(false);
  await page.keyboard.press('Shift+F6');
  await expect.poll(isCovered).toBe(true);
  await chart.getByRole('button', { name: 'Exit full screen mode' }).click();
  await expect.poll(isCovered).toBe(false);
});
