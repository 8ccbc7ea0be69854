/*
 * Checks the statuses of agents from both sides: agents select them, and managers edit the list on
 * the "Statuses" page. Edits are drafts on the manager's page until `save` sends them, and a new
 * or changed name has to be confirmed before that. Tests with two people open a second page
 * through `openAs`, which shares the same cloud, so a change saved on one page must show up on the
 * other. Where the page alone proves too little, `listCustom` reads the list from the cloud.
 */
import type { Locator, Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { button } from './controls.ts';
import { expect, test } from './page.ts';
import { card, press, softphone, waitForLine } from './softphone.ts';

/**
 * The button's name ends with the current status, so only its beginning is matched.
 */
const selector = (page: Page): Locator => page.getByRole('button', { name: /^Status: / });
/**
 * The exact match keeps "Lunch" apart from "Lunch break".
 */
const row = (page: Page, name: string): Locator =>
  page.getByRole('listitem', { name, exact: true });

async function openStatuses(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Team' }).click();
  await page.getByRole('menuitem', { name: 'Statuses' }).click();
  // Waits until the list is on display, so that callers can use its rows at once.
  await expect(page.getByRole('heading', { name: 'Created' })).toBeVisible();
}

async function rename(page: Page, from: string, to: string): Promise<void> {
  // The click makes the field editable. The row can still be found by its old name in the next two
  // steps, because the new one counts only after "Confirm".
  await row(page, from).getByRole('textbox').click();
  await row(page, from).getByRole('textbox').fill(to);
  await button(row(page, from), 'Confirm').click();
}

/** Finds the status name that is being edited. The fields of all other names are read-only. */
const nameField = (page: Page): Locator =>
  page.getByPlaceholder('Add status name...').and(page.locator(':not([readonly])'));

async function add(page: Page, name: string): Promise<void> {
  await button(page, 'Add status').click();
  await nameField(page).fill(name);
  await page.keyboard.press('Enter');
  // The row gets its name when Enter confirms it, so this also proves that the name was accepted.
  await expect(row(page, name)).toBeVisible();
}

async function save(page: Page, { isAsked = false } = {}): Promise<void> {
  await button(page, 'Save').click();
  if (isAsked) await button(page, 'Yes, save changes').click();
}

/**
 * Deleted statuses stay in the catalog with a mark, so they have to be filtered out along with the
 * built-in ones. The order of the catalog is kept.
 */
const listCustom = ({ scenario }: Cloud): string[] =>
  scenario.statuses.catalog
    .filter(({ isSystem, isDeleted }) => !isSystem && !isDeleted)
    .map(({ name }) => name);

test('an agent selects a status, which returns after a call', async ({
  page,
  cloud,
  logIn,
  openAs,
}) => {
  const { guid: userGuid, firstName, lastName, extension } = await logIn('TenantAgent');
  await selector(page).click();
  await page.getByRole('menuitem', { name: 'Showroom' }).click();
  // The pattern accepts "Showroom 00:03" but not "Showroom 00:12", so the timer must have started
  // anew with the selection.
  await expect(selector(page)).toHaveText(/Showroom\s*00:0\d/);

  const { page: colleague } = await openAs('TenantAdmin');
  await button(softphone(colleague), 'Dial pad').click();
  const found = softphone(colleague).getByRole('textbox', { name: 'Phone number' });
  await found.fill(extension ?? '');
  const name = `${firstName} ${lastName}`;
  // Filters by the agent's name, in case the search for the extension lists other people too.
  const entry = softphone(colleague).getByRole('listitem').filter({ hasText: name });
  await expect(entry.getByRole('img', { name: 'Showroom' })).toBeVisible();

  await waitForLine(cloud);
  const campaignName = 'Maintenance plan renewals';
  cloud.telephony.placeCampaignCall({ userGuid, campaignName, record: 2 });
  // The agent starts a campaign call with "Call", whereas an incoming one would be answered.
  await press(page, 'Call');
  await expect(selector(page)).toContainText('On a call');
  await press(page, 'Hang up');
  await expect(selector(page)).toContainText('Wrap Up');
  // The result of the call has to be chosen and confirmed to end the "Wrap Up" status.
  await card(page).getByRole('radio', { name: 'Plan renewed' }).check();
  await press(page, 'Confirm');
  // Nobody selects the status again, so it has to return by itself.
  await expect(selector(page)).toContainText('Showroom');
});

test("a manager edits the list of statuses, and an agent's open page shows the changes", async ({
  page,
  logIn,
  openAs,
}) => {
  await logIn();
  await openStatuses(page);
  const { page: agent } = await openAs('TenantAgent');
  // This menu stays open while the manager edits. The final list must therefore appear in it
  // without a reload or another click.
  await selector(agent).click();
  const offered = agent.getByRole('menuitem');
  // Shows that the status is on offer at first, so that its absence later proves something.
  await expect(offered.filter({ hasText: 'Team meeting' })).toBeVisible();

  await rename(page, 'Lunch', 'Lunch break');
  // Switches the status off, which removes it from the agent's menu but not from the manager's
  // list.
  await row(page, 'Training').getByRole('switch').click();
  await button(row(page, 'Team meeting'), 'Delete').click();
  await button(row(page, 'Team meeting'), 'Confirm').click();
  await add(page, 'Deep work');
  await row(page, 'Deep work').getByRole('button', { name: 'Available' }).click();
  await page.getByRole('menuitem', { name: 'Do not disturb' }).click();
  const handle = row(page, 'Showroom').locator('app-icon-reorder');
  await handle.hover();
  await page.mouse.down();
  // The rows move during the drag, so the pointer moves to a fixed position.
  const top = (await row(page, 'Lunch break').boundingBox())!;
  // Moves in ten steps because a drag starts only after the pointer has travelled a little. The
  // target is near the top of the "Lunch break" row, so "Showroom" lands above it.
  await page.mouse.move(top.x + 20, top.y + 5, { steps: 10 });
  await page.mouse.up();
  // The preview exists until the row has settled in its new place. Saving waits for that.
  await expect(page.locator('.cdk-drag-preview')).toHaveCount(0);
  await save(page, { isAsked: true });

  await expect(page.getByText('Status changes saved successfully')).toBeVisible();
  // An array is compared in full, including number and order. It proves the rename, the move and
  // the addition, and that "Training" and "Team meeting" are gone.
  await expect(offered).toHaveText([
    'Available',
    'Do not disturb',
    'Showroom',
    'Lunch break',
    'Deep work',
  ]);
  await expect(button(page, 'Save')).toBeDisabled();
});

test('a status list that fails to load is loaded again by itself', async ({
  page,
  cloud,
  logIn,
}) => {
  await logIn();
  // The rule is added after the login and answers each request for the list with an error until it
  // is removed.
  cloud.control.addRule({ path: '*/StatusesConfig', answer: { status: 500 } });
  // Forces a full page load. Otherwise the page would keep the list that it has loaded.
  await page.goto('about:blank');
  await page.goto(`${cloud.address}/ContactCenter/#/statuses`);
  await expect(button(page, 'Try again')).toBeVisible();
  cloud.control.removeRules();
  // Nobody clicks "Try again", so the list can only come from the page's own next attempt.
  await expect(row(page, 'Available')).toBeVisible();
  await expect(button(page, 'Try again')).toBeHidden();
});

test('a status needs a unique name, which is saved only after it was confirmed', async ({
  page,
  logIn,
}) => {
  await logIn();
  await openStatuses(page);
  // Makes a change that could be saved right away. When "Save" is disabled later, the reason must
  // be the unconfirmed name.
  await row(page, 'Training').getByRole('switch').click();
  await expect(button(page, 'Save')).toBeEnabled();
  await button(page, 'Add status').click();
  await expect(nameField(page)).toBeFocused();
  // Differs from the existing "Lunch" only in its first letter's case, and still counts as a
  // duplicate.
  await page.keyboard.type('lunch');
  await expect(page.getByText('Please choose a unique name')).toBeVisible();
  // Enter must not confirm a duplicate. The field stays in edit mode, so the typing below
  // continues it to "lunch walk".
  await page.keyboard.press('Enter');
  await expect(button(page, 'Save')).toBeDisabled();
  await page.keyboard.type(' walk');
  await expect(page.getByText('Please choose a unique name')).toBeHidden();
  await page.keyboard.press('Enter');
  await expect(row(page, 'lunch walk')).toBeVisible();
  await expect(button(page, 'Save')).toBeEnabled();
  // A trailing space doesn't make the name invalid.
  await rename(page, 'Lunch', 'Lunch ');
  await expect(button(page, 'Save')).toBeEnabled();
});

test('two managers save statuses without losing or duplicating any', async ({
  page,
  cloud,
  logIn,
  openAs,
}) => {
  await logIn();
  await openStatuses(page);
  const before = listCustom(cloud);
  // This draft isn't saved yet when the colleague's change arrives.
  await add(page, 'Deep work');
  const { page: colleague } = await openAs('TenantManager');
  await openStatuses(colleague);
  await add(colleague, 'Field trip');
  await save(colleague, { isAsked: true });
  // The page learns of the other save by itself. Its own "Save" is blocked until the refresh, so
  // the colleague's status can't be overwritten.
  await expect(button(page, 'Refresh')).toBeVisible({ timeout: 15_000 });
  await expect(button(page, 'Save')).toBeDisabled();
  await button(page, 'Refresh').click();
  // Refreshing discards the draft, which is why the status is added again below.
  await expect(row(page, 'Deep work')).toBeHidden();

  await add(page, 'Deep work');
  // The rule must apply to several requests, because browsers retry after a lost connection.
  const cut = cloud.control.addRule({ path: '*/StatusesConfig', method: 'PUT', disconnect: true });
  await save(page, { isAsked: true });
  await expect(page.getByText("Changes couldn't be saved")).toBeVisible();
  cloud.control.removeRules([cut]);
  // The draft has survived the failed attempt, so it can be sent again without retyping.
  await save(page, { isAsked: true });
  await expect(page.getByText('Status changes saved successfully')).toBeVisible();
  // Both managers' statuses are there exactly once, although "Deep work" was submitted twice.
  expect(listCustom(cloud)).toEqual([...before, 'Field trip', 'Deep work']);
});

test('a deleted status stays with an agent only until the agent selects another one', async ({
  page,
  logIn,
  openAs,
}) => {
  await logIn();
  await openStatuses(page);
  const { page: agent } = await openAs('TenantAgent');
  const choose = async (name: string) => {
    await selector(agent).click();
    await agent.getByRole('menuitem', { name, exact: true }).click();
    await expect(selector(agent)).toContainText(name);
  };
  await choose('Lunch');

  // When "Lunch" is deleted, its agents are normally moved to "Do not disturb". Here, that fails
  // because "Do not disturb" is hidden at the same time.
  await row(page, 'Do not disturb').getByRole('switch').click();
  await button(row(page, 'Lunch'), 'Delete').click();
  await button(row(page, 'Lunch'), 'Confirm').click();
  await save(page, { isAsked: true });
  await expect(page.getByText("some agents couldn't be reassigned")).toBeVisible();
  await selector(agent).click();
  // Proves that the agent's page already has the new list. Only then does it mean something that
  // "Lunch" is still selected.
  await expect(agent.getByRole('menuitem', { name: 'Do not disturb' })).toBeHidden();
  // Closes the menu, so that `choose` can open it again with its first click.
  await agent.keyboard.press('Escape');
  await expect(selector(agent)).toContainText('Lunch');
  await choose('Showroom');

  await button(page, 'Reassign manually').click();
  await expect(page.getByRole('heading', { name: 'Statuses' })).toBeHidden();
});

test('leaving the page with changes asks for confirmation, even about a name that is only typed', async ({
  page,
  logIn,
}) => {
  await logIn();
  await openStatuses(page);
  await button(page, 'Add status').click();
  await expect(nameField(page)).toBeFocused();
  // The name is typed but not confirmed with Enter, so the list itself is still unchanged.
  await page.keyboard.type('Gym');
  await expect(button(page, 'Save')).toBeDisabled();
  await expect(button(page, 'Save').locator('app-icon-warning')).toBeVisible();
  // The button is disabled and may not receive the pointer itself, so `force` skips Playwright's
  // check for that.
  await button(page, 'Save').hover({ force: true });
  await expect(page.getByText('Some status names still need confirmation')).toBeVisible();
  await page.getByRole('link', { name: 'Reports' }).click();
  await button(page, 'No, go back to edit').click();
  await expect(nameField(page)).toHaveValue('Gym');
  // Drops the typed name, so the rename that follows is the only change left.
  await nameField(page).press('Escape');
  await rename(page, 'Lunch', 'Lunch break');
  // The wait starts before the page is asked to close, so the browser's question can't be missed.
  const question = page.waitForEvent('dialog');
  await page.close({ runBeforeUnload: true });
  // Dismissing the question keeps the page open, and the test goes on with it.
  await (await question).dismiss();
  await page.getByRole('link', { name: 'Reports' }).click();
  await button(page, 'No, go back to edit').click();
  await expect(row(page, 'Lunch break')).toBeVisible();
  await page.getByRole('link', { name: 'Reports' }).click();
  await button(page, 'Yes, discard changes').click();
  await expect(page.getByRole('heading', { name: 'Statuses' })).toBeHidden();
  await openStatuses(page);
  // The old name is back, so the discarded rename was neither saved nor kept on the page.
  await expect(row(page, 'Lunch')).toBeVisible();
});
