/*
 * Drives the filter popups and a role menu with mouse and keyboard, and checks what is kept, shown
 * and focused afterwards. Most tests open a section, click a chip to open its popup, work inside
 * it and then apply, cancel or press Escape; several reopen the popup to read what was kept. Chips
 * are looked up in the section but the dialog on the whole page, so the helpers rely on one dialog
 * being open at a time. They return locators, which search the page anew at each use and so stay
 * valid when a popup closes and opens again.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from './workbench.ts';

const popup = (page: Page) => page.getByRole('dialog');
const box = (page: Page, name: string | RegExp) => popup(page).getByRole('checkbox', { name });
const apply = (page: Page) => popup(page).getByRole('button', { name: 'Apply' });
const cancel = (page: Page) => popup(page).getByRole('button', { name: 'Cancel' });
const search = (page: Page) => popup(page).getByRole('searchbox');
/**
 * The exact match keeps a short name such as "Queue" from also finding buttons whose longer names
 * contain it.
 */
const chip = (section: Locator, name: string) => section.getByRole('button', { name, exact: true });

test('changes in a filter take effect only after "Apply"', async ({ page, openSection }) => {
  const section = await openSection('filters');
  const reset = section.locator('[id-test=filter-queue]').getByRole('button', { name: 'Reset' });
  await chip(section, 'Queue').click();
  await box(page, /Sales/).click();
  await expect(apply(page)).toBeEnabled();
  // A second click on Sales undoes the first. Apply must go back to disabled, so it depends on a
  // difference from the applied selection and not on whether something was clicked.
  await box(page, /Sales/).click();
  await expect(apply(page)).toBeDisabled();
  await box(page, /Billing/).click();
  await cancel(page).click();
  // The Reset button is present only while a value is applied, so its absence shows that Cancel
  // applied nothing.
  await expect(reset).toHaveCount(0);

  await chip(section, 'Queue').click();
  await expect(box(page, /Billing/)).not.toBeChecked();
  await box(page, /Billing/).click();
  await apply(page).click();
  await expect(popup(page)).toHaveCount(0);
  // Reset disappears when it is used, so the focus would be lost with it; the test expects it on
  // the chip instead.
  await reset.press('Enter');
  await expect(reset).toHaveCount(0);
  await expect(chip(section, 'Queue')).toBeFocused();
  await chip(section, 'Queue').click();
  await expect(box(page, /Billing/)).not.toBeChecked();
});

test('a disabled filter explains why it is disabled', async ({ page, openSection }) => {
  const section = await openSection('filters');
  // `force` skips Playwright's check that the element receives the pointer, which a disabled
  // control can fail.
  await chip(section, 'Disabled').hover({ force: true });
  await expect(page.locator('mat-tooltip-component')).toHaveText('Not for this report');
});

test('a filter can be used with the keyboard alone', async ({ page, openSection }) => {
  const section = await openSection('filters');
  const { keyboard } = page;
  await chip(section, 'Queue').focus();
  await keyboard.press('Enter');
  await expect(popup(page)).toBeFocused();
  await keyboard.type('l'); // Typed text goes to the search field.
  await expect(search(page)).toHaveValue('l');
  await expect(box(page, /No queue/)).toHaveCount(0);
  await keyboard.press('Tab');
  await expect(box(page, /Sales/)).toBeFocused();
  for (let row = 0; row < 3; row += 1) await keyboard.press('ArrowDown');
  await expect(box(page, /Old queue/)).toBeFocused();
  await keyboard.press('Space');
  await expect(box(page, /Old queue/)).toBeChecked();
  await keyboard.press('Tab');
  await expect(cancel(page)).toBeFocused();
  // This Tab goes on from Cancel to Apply, so Enter applies the selection. The Reset button
  // checked at the end confirms that a value was applied.
  await keyboard.press('Tab');
  await keyboard.press('Enter');
  await expect(popup(page)).toHaveCount(0);
  await expect(chip(section, 'Queue')).toBeFocused();
  const filter = section.locator('[id-test=filter-queue]');
  await expect(filter.getByRole('button', { name: 'Reset' })).toBeVisible();
});

test('the first Escape clears the search field, and the next one closes the filter', async ({
  page,
  openSection,
}) => {
  const section = await openSection('filters');
  await chip(section, 'Queue').click();
  await search(page).fill('nobody');
  await expect(popup(page)).toContainText('Please refine your search criteria and try again');
  // Both of these presses go to the search field, and the popup is still open after them, with "No
  // queue" listed again. The Escape that closes the popup is pressed while Cancel has the focus.
  await search(page).press('Escape');
  await search(page).press('Escape');
  await expect(box(page, /No queue/)).toBeVisible();
  await cancel(page).focus();
  await page.keyboard.press('Escape');
  await expect(popup(page)).toHaveCount(0);
});

test("a search hides entries that aren't names, and the line below them", async ({
  page,
  openSection,
}) => {
  const section = await openSection('filters');
  await chip(section, 'Queue').click();
  await expect(popup(page).getByRole('separator')).toHaveCount(2);
  // The label "No queue" contains this text too, but the two matches leave it out, and one of the
  // two separators goes with it.
  await search(page).fill('queue');
  // The search finds one queue with a long name and one deleted queue.
  await expect(popup(page).getByRole('checkbox')).toHaveCount(2);
  await expect(popup(page).getByRole('separator')).toHaveCount(1);
  await search(page).fill(' ');
  await expect(box(page, /No queue/)).toBeVisible();
  await expect(popup(page).getByRole('separator')).toHaveCount(1);
});

test('a list of 5,000 employees renders only the visible rows', async ({ page, openSection }) => {
  const section = await openSection('employee-filter');
  await chip(section, 'Employee').click();
  const boxes = popup(page).getByRole('checkbox');
  const list = popup(page).locator('.viewport');
  await expect(box(page, 'No employee')).toBeVisible();
  // `count()` reads once and doesn't retry, so the wait for a visible row has to come first;
  // otherwise an empty list would pass.
  expect(await boxes.count()).toBeLessThan(30);
  // The browser limits `scrollTop` to the largest possible offset, so assigning the full height
  // scrolls to the very end.
  await list.evaluate((element) => (element.scrollTop = element.scrollHeight));
  await expect(box(page, /Ann Novak 5000/)).toBeInViewport({ ratio: 1 });
  expect(await boxes.count()).toBeLessThan(30);

  await search(page).fill('1235'); // The extension of one employee and part of another's name.
  await expect(boxes).toHaveCount(2);
  await boxes.first().click();
  await apply(page).click();
  await chip(section, 'Employee').click();
  await expect(apply(page)).toBeDisabled();
  // The reopened popup has no unsaved change, hence the disabled Apply. Searching again brings the
  // same row to the top, where its checkbox shows that the selection was kept.
  await search(page).fill('1235');
  await expect(boxes.first()).toBeChecked();
});

test('the keyboard still works after a click on a row', async ({ page, openSection }) => {
  const section = await openSection('employee-filter');
  await chip(section, 'Employee').click();
  await search(page).fill('ann');
  await popup(page).getByText('Ann Weaver').first().click();
  // The text typed after the click replaces the old search: "annomar" in the field would fail the
  // next check.
  await page.keyboard.type('omar');
  await expect(search(page)).toHaveValue('omar');
  await search(page).fill('');

  await box(page, 'No employee').focus();
  // End scrolls so far that the row which had the focus is removed from the page. Tab must still
  // reach Cancel, so the focus may not vanish with that row.
  await page.keyboard.press('End');
  await expect(box(page, /Ann Novak 5000/)).toBeInViewport();
  await expect(box(page, 'No employee')).toHaveCount(0);
  await page.keyboard.press('Tab');
  await expect(cancel(page)).toBeFocused();
});

test("the search field doesn't move while the user types, even if the popup opens above its button", async ({
  page,
  openSection,
}) => {
  const section = await openSection('employee-filter');
  // The margin pushes the button down, which leaves the popup too little room below it.
  await section.evaluate((element) => (element.style.marginTop = '500px'));
  await chip(section, 'Employee').click();
  const readTop = async () => (await search(page).boundingBox())?.y;
  const top = await readTop();
  // A search field higher than the 500px margin proves that the popup opened upwards. Without this
  // check, the test could pass with a popup below the button, where a shorter list moves nothing.
  expect(top).toBeLessThan(500);
  await search(page).fill('1235');
  await expect(popup(page).getByRole('checkbox')).toHaveCount(2);
  // Only two rows are left, so the list needs less height. A popup that shrank towards its button
  // would pull the search field down.
  expect(await readTop()).toBe(top);
});

test('a click anywhere on its row toggles a switch', async ({ page, openSection }) => {
  const section = await openSection('filters');
  await chip(section, 'Switches').click();
  const row = popup(page).locator('app-plain-filter-item', { hasText: 'Billing' });
  // The point is 2px from the top left corner of the row, away from the switch itself, so the row
  // has to pass the click on.
  await row.click({ position: { x: 2, y: 2 } });
  await expect(row.getByRole('switch')).toBeChecked();
});

test('selecting an option in a menu takes effect only after "Apply"', async ({
  page,
  openSection,
}) => {
  const section = await openSection('dropdown');
  const change = section.getByRole('button', { name: 'Change role' });
  const menu = page.getByRole('menu');
  const option = (name: string | RegExp) => menu.getByRole('menuitemradio', { name });
  const applyChoice = menu.getByRole('button', { name: 'Apply' });
  const open = async () => {
    await change.click();
    // A menu ignores the pointer while it opens.
    await expect(page.locator('.mat-menu-panel-animating')).toHaveCount(0);
  };
  await open();
  // The option is disabled, so `force` is needed to click it at all. Apply stays disabled because
  // nothing was selected.
  await option('Administrator').click({ force: true });
  await expect(applyChoice).toBeDisabled();
  await option('Agent').hover(); // The tooltip only appears on a new hover.
  await option('Administrator').hover({ force: true });
  await expect(page.getByRole('tooltip')).toHaveText(/Insufficient permissions/);
  await option('Agent').click();
  await menu.getByRole('button', { name: 'Cancel' }).click();
  await expect(menu).toHaveCount(0);

  await open();
  // Agent is still checked after Cancel, so the Apply below can report it without another click on
  // the option.
  await expect(option('Agent')).toBeChecked();
  await menu.getByRole('searchbox').fill('CUS');
  await expect(menu.getByRole('separator')).toHaveCount(0);
  const answers: string[] = [];
  // The listener must be in place before the click on Apply. Once a page has a dialog listener,
  // Playwright no longer closes dialogs by itself, so an unanswered one would block the page.
  page.on('dialog', (dialog) => {
    answers.push(dialog.message());
    void dialog.accept();
  });
  await applyChoice.click();
  await expect(menu).toHaveCount(0);
  // The option stays selected, although the search hides it.
  expect(answers).toEqual(['selected = agent']);
  await open();
  await expect(applyChoice).toBeDisabled();
});
