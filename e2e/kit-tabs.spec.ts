import { expect, test } from './workbench.ts';

test('the arrows pass over a disabled tab, and Enter selects', async ({ page, openSection }) => {
  const section = await openSection('tabs');
  const list = section.getByRole('tablist').first();
  const tab = (name: RegExp) => list.getByRole('tab', { name });
  await list.locator('.strip').focus();
  await page.keyboard.press('ArrowRight');
  await expect(tab(/Unanswered/)).toBeFocused();
  await page.keyboard.press('ArrowRight');
  await expect(tab(/Colleagues/)).toBeFocused();
  await expect(tab(/Recent/)).toHaveAttribute('aria-selected', 'true');
  await page.keyboard.press('Enter');
  await expect(tab(/Colleagues/)).toHaveAttribute('aria-selected', 'true');
});

test('a narrow list scrolls by its controls', async ({ openSection }) => {
  const section = await openSection('tabs');
  const list = section.locator('app-tab-list.narrow').first();
  const left = list.getByRole('button', { name: 'Scroll left' });
  const right = list.getByRole('button', { name: 'Scroll right' });
  await expect(left).toHaveCount(0);
  while (await right.count()) {
    await right.click();
    await expect(left).toBeVisible();
    await list.page().waitForTimeout(400); // the smooth scroll
  }
  await expect(list.getByRole('tab', { name: 'Campaign calls' })).toBeInViewport({ ratio: 1 });
});
