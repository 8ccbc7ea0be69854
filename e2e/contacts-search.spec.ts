/*
 * Searches the client list by name and by number, and compares the results with contacts picked
 * from the cloud's scenario. The first test also checks that closing the search returns to the
 * conversation opened before it, and the second controls the timing and failure of one search
 * request. Contacts are changed before logIn, so that the page loads them in their final state.
 */
import type { Page } from '@playwright/test';
import { openClient } from './clients.ts';
import { expect, test } from './page.ts';

const results = (page: Page) => page.locator('app-contacts-search-item');
const openSearch = async (page: Page) => {
  await page.locator('app-contact-list-header app-options-menu button').click();
  await page.getByRole('menuitem', { name: 'Search' }).click();
};

test('the search finds names, parts of phone numbers, and unsaved numbers with a history', async ({
  page,
  cloud,
  logIn,
}) => {
  const { contacts } = cloud.scenario;
  // Leaves out automatic contacts as well as deleted ones.
  const isSaved = ({ isAutomatic, isDeleted }: { isAutomatic: boolean; isDeleted: boolean }) =>
    !isAutomatic && !isDeleted;
  // Both contacts need a last name and a phone, because the test searches by them.
  const [client, former] = contacts
    .all()
    .filter((contact) => isSaved(contact) && contact.lastName && contact.channels[0]?.phone);
  const phone = client?.channels[0]?.phone ?? '';
  const formerPhone = former?.channels[0]?.phone ?? '';
  if (!client || !former) throw new Error('The scenario has too few clients');
  // Deletes the second contact but not its history, so its number becomes an unsaved one that the
  // search should still find.
  contacts.put({ ...former, isDeleted: true });

  await logIn();
  // Sorts by first name in descending order and takes the top one, so the client at the end of the
  // alphabet is opened. The list then has to scroll to show it, and must do so again after the
  // search is closed.
  const last = contacts
    .all()
    .filter(isSaved)
    .sort((a, b) => (a.firstName < b.firstName ? 1 : -1))[0];
  // Only the id matters to openClient, so the name and phone stay empty.
  await openClient(page, { id: last?.id ?? '', name: '', phone: '' });
  const opened = page.locator('[role=listitem] [aria-current=true]');
  await expect(opened).toBeInViewport();
  const before = await opened.textContent();
  await openSearch(page);
  const field = page.getByRole('searchbox');
  await expect(field).toBeFocused();
  // Capitals check that the case of the letters is ignored.
  await field.fill(`${client.firstName} ${client.lastName}`.toUpperCase());
  await expect(results(page).first()).toContainText(client.lastName);
  // Searches for the last seven digits with a space between them: +15125550100 would give "555
  // 0100".
  await field.fill(phone.slice(-7, -4) + ' ' + phone.slice(-4));
  await expect(results(page).filter({ hasText: client.lastName })).toBeVisible();

  await field.fill(formerPhone);
  await expect(results(page)).toHaveCount(1);
  await results(page).click();
  await expect(page.locator('app-communication-item').first()).toBeVisible();

  await page.getByRole('button', { name: 'Close', exact: true }).click();
  await expect(opened).toHaveText(before ?? '');
  await expect(opened).toBeInViewport();
});

test("a slow response doesn't replace the results of a later search, and a failure is shown", async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  await openSearch(page);
  const field = page.getByRole('searchbox');
  const path = '*/search/autocontacts';
  // Without an answer of its own, the rule only holds the request back.
  const slow = cloud.control.addRule({ path, delayInMs: 60_000 });
  // Waits until the cloud has received this many requests. Without it, the second search could
  // replace the first before its request was sent, and there would be no late response to test.
  const isAsked = (count: number) =>
    expect.poll(() => cloud.control.requests(path).length).toBe(count);
  await field.fill('512555');
  await isAsked(1);
  await field.fill('Whitfield');
  await expect(results(page).first()).toContainText('Whitfield');
  // Remembers the results of the later search, so that they can be compared after the slow
  // response is released.
  const found = await results(page).allTextContents();
  cloud.control.removeRules([slow]);
  await page.waitForLoadState('networkidle');
  expect(await results(page).allTextContents()).toEqual(found);

  cloud.control.addRule({ path, answer: { status: 503 } });
  await field.fill('512555');
  await expect(page.getByRole('alert')).toContainText('Cannot load data.');
  // The cause has to be gone before "Try again" is clicked, or the repeated request would fail
  // too.
  cloud.control.removeRules();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(results(page).first()).toBeVisible();
});
