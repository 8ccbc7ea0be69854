/*
 * Tests how managers invite members, change passwords, work in a member's name and open a member's
 * advanced settings, and what users without these rights can still do. Actions run in the page,
 * while the results are checked both there and in the data of the simulated cloud. Some tests also
 * log in as the changed user in a further page, which proves that the new password works. The rule
 * that disconnects a request stands for a network failure and is removed before the next attempt.
 */
import { mergeTests, type Page } from '@playwright/test';
import { createBlankUser } from '../dev/cloud/backend/user-changes.ts';
import { test as applicationTest } from './application.ts';
import type { User } from './cloud.ts';
import { button } from './controls.ts';
import {
  chooseAction,
  clickFor,
  findMembers,
  isAgent,
  nameOf,
  openMembers,
  readUser,
  row,
} from './members.ts';
import { expect, test } from './page.ts';

/**
 * The user's name appears twice: in the label of the menu button and as the entry inside the menu
 * that leads to the profile.
 */
async function openProfile(page: Page, user: User): Promise<void> {
  await button(page, `User menu: ${nameOf(user)}`).click();
  await page.getByRole('menuitem', { name: nameOf(user) }).click();
}

test("invitations survive a failed request, and the manager learns who couldn't be added", async ({
  page,
  cloud,
  logIn,
  openAs,
}) => {
  await logIn();
  await openMembers(page);
  const openDialog = () => button(page, 'Bulk invite team members').click();
  await openDialog();
  await page.getByLabel('Login domain').fill('cedarfinch.example');
  // The dialog opens with a password already filled in. The test keeps it, because the invited
  // member logs in with it at the end.
  const password = await page.getByLabel('Password', { exact: true }).inputValue();
  const names = page.getByRole('textbox', { name: 'First & Last name' });
  // The dialog starts with one row, so only the later names need Enter first. The fourth row,
  // 'Una', is there to be removed again, which leaves three.
  for (const [place, name] of ['Ida Brand', 'Ole Brand', 'Una Brand', 'Una'].entries()) {
    if (place > 0) await page.keyboard.press('Enter'); // Adds a row.
    await names.nth(place).fill(name);
  }
  await button(page, 'Remove').last().press('Enter');
  await expect(names).toHaveCount(3);
  const path = '/v4/users/operation/bulk/invite';
  const cut = cloud.control.addRule({ path, disconnect: true });
  await clickFor(button(page, 'Invite'), 'Something went wrong');
  cloud.control.removeRules([cut]);

  // Ole's address follows from his name and the login domain. With a user who already has it,
  // exactly one of the three invitations must fail.
  const taken = { ...createBlankUser(cloud.scenario), email: 'ole.brand@cedarfinch.example' };
  cloud.scenario.users.set(taken.guid, taken);
  await openDialog();
  // The names typed before the failure must still be there, although the dialog has been opened
  // anew.
  await expect(names).toHaveCount(3);
  await clickFor(button(page, 'Invite'), '1 out of 3 users could not be added');
  // The wait must start before the click, or a fast download could be missed.
  const download = page.waitForEvent('download');
  await button(page, 'Download CSV').click();
  expect((await download).suggestedFilename()).toContain('.csv');

  // Una can log in although Ole's invitation failed in the same request, so one refused entry
  // doesn't block the others.
  const { page: invited } = await openAs({ email: 'una.brand@cedarfinch.example', password });
  await expect(invited.getByRole('heading', { name: /Welcome/ })).toBeVisible();
});

test('a manager changes the own password, and that of a member who forgot it', async ({
  page,
  cloud,
  logIn,
  openAs,
}) => {
  const manager = await logIn();
  await openProfile(page, manager);
  await button(page, 'Change password').click();
  await page.getByLabel('Current password').fill('not this one');
  await page.getByLabel('New password').fill('abc123!');
  await button(page, 'Change').click();
  await expect(page.getByText('Incorrect password')).toBeVisible();
  await page.getByLabel('Current password').fill(manager.password);
  // The connection breaks without an answer, so the page can't tell whether the password was
  // changed, and its message must say so.
  const cut = cloud.control.addRule({ path: '*/setpassword', disconnect: true });
  await clickFor(button(page, 'Change'), "We couldn't confirm your password change");
  cloud.control.removeRules([cut]);

  // A successful change in a new dialog removes the old warning.
  await button(page, 'Cancel').click();
  await button(page, 'Change password').click();
  // The old password is entered again, so this step also relies on the broken request having
  // changed nothing.
  await page.getByLabel('Current password').fill(manager.password);
  await page.getByLabel('New password').fill('abc123!');
  await clickFor(button(page, 'Change'), 'Your password was successfully changed');
  // Only the success message is closed by hand. A count of zero afterwards means that the earlier
  // warning has gone by itself.
  await button(page.getByRole('alert').filter({ hasText: 'successfully' }), 'Close').click();
  await expect(page.getByRole('alert')).toHaveCount(0);
  expect(readUser(cloud, manager).password).toBe('abc123!');

  const [user] = findMembers(cloud, 1, isAgent);
  if (!user) throw new Error('There is no agent');
  await openMembers(page);
  await chooseAction(page, user, 'Change password');
  await page.getByLabel('New password').fill('fresh1');
  await clickFor(button(page, 'Change'), `Password for user ${nameOf(user)} has been updated`);
  // The member logs in with the new password in a separate page, while the manager's page stays
  // logged in.
  const { page: other } = await openAs({ email: user.email, password: 'fresh1' });
  await expect(button(other, `User menu: ${nameOf(user)}`)).toBeVisible();
});

test("a manager uses the application in a member's name, returns, and edits the member's advanced settings", async ({
  page,
  cloud,
  logIn,
}) => {
  const manager = await logIn();
  const [user] = findMembers(cloud, 1, isAgent);
  if (!user) throw new Error('There is no agent');
  await openMembers(page);
  await chooseAction(page, user, 'Supervise');
  // During such a session the notice names the manager, while the user menu names the member. Both
  // must change back after Quit.
  const notice = page.locator('app-header-notification-item');
  await expect(notice).toContainText(nameOf(manager));
  await expect(button(page, `User menu: ${nameOf(user)}`)).toBeVisible();
  await notice.getByRole('link', { name: 'Quit' }).click();
  await expect(button(page, `User menu: ${nameOf(manager)}`)).toBeVisible();
  await expect(notice).toHaveCount(0);

  await openMembers(page);
  await chooseAction(page, user, 'Edit');
  await button(page, 'Settings').click();
  const settings = page.getByRole('dialog', { name: 'Settings' });
  const title = settings.frameLocator('iframe').getByLabel('Job title');
  await title.fill('Team lead');
  // The key is pressed inside the iframe, yet the surrounding dialog has to react and ask about
  // the unsaved text. The first answer keeps the text, and the second discards it and closes the
  // dialog.
  await title.press('Escape');
  const question = page.getByRole('dialog', { name: 'Discarding changes' });
  await button(question, 'Cancel').click();
  await expect(question).toHaveCount(0);
  await expect(title).toHaveValue('Team lead');
  await title.press('Escape');
  await button(question, 'Yes, discard').click();
  await expect(settings).toHaveCount(0);
});

// This test needs the browser fixtures and the one that starts the desktop client, so both sets
// are merged for it alone.
mergeTests(test, applicationTest)(
  'the desktop client opens a member’s settings and a session in the member’s name in the browser',
  async ({ page, cloud, logIn, startApplication }) => {
    const manager = await logIn();
    const [user] = findMembers(cloud, 1, isAgent);
    if (!user) throw new Error('There is no agent');
    const application = await startApplication();
    const main = await application.logIn();
    // Runs a step in the client and repeats in the test's browser what the client wanted to open.
    // The count is read before the step, so with 2 addresses opened earlier, it waits for a third
    // and takes the last one. Only the path and the query are kept, and they are opened at the
    // address of the simulated cloud.
    const openInBrowser = async (choose: () => Promise<void>) => {
      const countOpened = async () => (await application.desktop.read()).openedAddresses.length;
      const count = await countOpened();
      await choose();
      await expect.poll(countOpened).toBe(count + 1);
      const { pathname, search } = new URL(
        (await application.desktop.read()).openedAddresses.at(-1) ?? '',
      );
      await page.goto(cloud.address + pathname + search);
    };

    await openMembers(main);
    await chooseAction(main, user, 'Edit');
    await openInBrowser(() => main.getByRole('link', { name: 'Settings' }).click());
    const settings = page.getByRole('dialog', { name: 'Settings' });
    await expect(settings.frameLocator('iframe').getByLabel('Job title')).toBeVisible();

    await main.getByRole('link', { name: 'Cancel' }).click();
    await openInBrowser(() => chooseAction(main, user, 'Supervise'));
    await expect(page.locator('app-header-notification-item')).toContainText(nameOf(manager));
    // The client still shows the list of members, so the session in the member's name exists only
    // in the browser.
    await expect(row(main, user)).toBeVisible();
  },
);

test('a user who may not view members can edit only the own profile, without the extension', async ({
  page,
  cloud,
  logIn,
}) => {
  const role = cloud.scenario.roles.get('TenantAgent');
  if (!role) throw new Error('There are no agents');
  // The role loses its rights over users before the login, so the application starts with the
  // reduced rights.
  cloud.scenario.roles.set(role.id, { ...role, users: { forRoles: [], operations: [] } });
  const agent = await logIn('TenantAgent');
  await page.goto(`${cloud.address}/ContactCenter/#/members`);
  // The address of the member list leads such a user back to the agent workplace.
  await expect(page).toHaveURL(/#\/agent/);
  await openProfile(page, agent);
  await expect(page.getByText(agent.email)).toBeVisible();
  await page.getByRole('link', { name: 'Edit' }).click();
  await expect(page.getByLabel('Extension')).not.toBeEditable();
  await page.getByRole('textbox', { name: 'Last name' }).fill('Newname');
  await clickFor(button(page, 'Save'), 'Newname was updated');
  // The saved record must have the new last name and the old extension, so saving the form doesn't
  // clear the field that is locked.
  expect(readUser(cloud, agent)).toMatchObject({ lastName: 'Newname', extension: agent.extension });
});
