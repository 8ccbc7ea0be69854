/*
 * Checks menus, list rows, onboarding hints and user cards, above all where the focus goes and
 * what opens or closes. Each test opens its own section and finds triggers there, while menus and
 * hint texts are looked up on the whole page. Checks that something is gone use a count of zero,
 * which also waits for it to be removed.
 */
import { expect, test } from './workbench.ts';

test('resetting a dropdown field shows its placeholder', async ({ page, openSection }) => {
  const section = await openSection('menus');
  const field = section.locator('app-dropdown-input').first();
  await expect(field.getByText('Select field...')).toBeHidden();
  await field.getByRole('button', { name: 'Reset' }).click();
  await expect(field.getByText('Select field...')).toBeVisible();
  await expect(page.getByRole('menu')).toHaveCount(0);
  // Reset has removed itself, so the one button left is the one that opens the menu. The check
  // before it shows that the click on Reset didn't open the menu as well.
  await expect(field.getByRole('button')).toHaveCount(1);
  await field.getByRole('button').click();
  await expect(page.getByRole('menu')).toBeVisible();
});

test('a centred menu opens below the middle of its button', async ({ page, openSection }) => {
  const section = await openSection('menus');
  const button = section.getByRole('button', { name: 'Centred' }).first();
  // The margin gives a menu wider than its button room on the left, so the edge of the window
  // doesn't push it off centre.
  await button.evaluate((element) => (element.style.marginLeft = '400px'));
  await button.click();
  const middle = async (locator: typeof button) => {
    const { x, width } = (await locator.boundingBox()) ?? { x: 0, width: 0 };
    return x + width / 2;
  };
  const menu = page.getByRole('menu');
  // Polling waits until the menu has reached its final place. With 0 digits, `toBeCloseTo` accepts
  // a difference below half a pixel, and a menu without a box counts as 0, which can't match a
  // button moved 400px to the right.
  await expect.poll(() => middle(menu)).toBeCloseTo(await middle(button), 0);
  await page.keyboard.press('ArrowDown');
  await expect(menu.getByRole('menuitem').nth(1)).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(button).toBeFocused();
});

test('"Select all" clears a list in which only some rows are selected', async ({ openSection }) => {
  const section = await openSection('list-items');
  const all = section.getByRole('checkbox', { name: 'Select all' });
  const rows = section.locator('app-list-item').getByRole('checkbox', { checked: true });
  await expect(rows).toHaveCount(1);
  // With one row selected, the first click clears the list instead of completing it; only the
  // second, from an empty list, selects all four.
  await all.click();
  await expect(rows).toHaveCount(0);
  await all.click();
  await expect(rows).toHaveCount(4);
  await section.getByText('Pizza <delivery>').click();
  await section.getByText('Billing').click({ force: true }); // The row is disabled.
  // Four selected rows less "Pizza <delivery>" make three. A reaction of the disabled row would
  // change that number.
  await expect(rows).toHaveCount(3);
  await expect(all).toHaveAttribute('aria-checked', 'mixed');
});

test('the sparkles beside a new feature explain it on hover and on focus', async ({
  page,
  openSection,
}) => {
  const section = await openSection('onboarding');
  const text = page.getByText('Now you can search for contacts');
  await section.locator('app-onboarding .box').first().hover();
  await expect(text).toBeVisible();
  // The pointer leaves first, so when the text shows up again after Tab, the focus alone can have
  // caused it.
  await page.mouse.move(0, 0);
  await expect(text).toHaveCount(0);

  await page.keyboard.press('Tab');
  await expect(text).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(text).toHaveCount(0);
});

test("the menu of a user card works by keyboard, and a disabled item doesn't close it", async ({
  page,
  openSection,
}) => {
  const section = await openSection('users');
  await section.getByRole('button', { name: 'More actions' }).first().press('Enter');
  const item = (name: string) => page.getByRole('menuitem', { name });
  await expect(item('Edit')).toBeFocused();
  await page.keyboard.press('ArrowDown');
  await expect(item('Duplicate')).toBeFocused();
  await item('Delete user').click({ force: true });
  // This also shows that the menu is still open, because a closed one would have no such item.
  await expect(item('Delete user')).toBeDisabled();
  await item('Supervise').click();
  await expect(page.getByRole('menu')).toHaveCount(0);
});
