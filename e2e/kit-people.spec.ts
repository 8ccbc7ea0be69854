/*
 * Checks how stacks of avatars shorten a long list of people, and where an avatar shows a status.
 * The stacks are told apart by their position in the section, so their order there matters.
 */
import { expect, test } from './workbench.ts';

test("a stack of avatars counts the people who don't fit, and lists them in a menu", async ({
  page,
  openSection,
}) => {
  const section = await openSection('people');
  const stacks = section.locator('app-user-stack');
  await expect(stacks.nth(0).locator('app-user-icon')).toHaveCount(5);
  await expect(stacks.nth(1).locator('app-user-icon')).toHaveCount(4);
  await expect(stacks.nth(2)).toContainText('+6');
  // This stack shows four avatars and "+3", seven people in all, and its menu lists just the three
  // left out.
  await stacks.nth(1).getByText('+3').hover();
  await expect(page.getByRole('menu').locator('app-user-icon')).toHaveCount(3);
  await page.mouse.move(0, 0);
  await expect(page.getByRole('menu')).toHaveCount(0);
  // The pointer has moved away and the menu is closed, so Enter alone must open it.
  await stacks.nth(1).getByRole('button').press('Enter');
  await expect(page.getByRole('menu')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('menu')).toHaveCount(0);
});

test("a large avatar shows the status of a colleague, and a small one doesn't", async ({
  page,
  openSection,
}) => {
  const section = await openSection('people');
  const large = section.locator('.user-icon-large').first();
  await large.getByRole('img').hover();
  await expect(page.getByRole('tooltip')).toHaveText('Do not disturb');
  await expect(section.locator('.user-icon-small').first().getByRole('img')).toHaveCount(0);
});
