/*
 * Tests a list of tabs with its keyboard control, its scroll buttons and its options menu. The
 * keyboard tests put the focus on a control first and then press keys on the page, so each key
 * goes to whatever has the focus at that time. The scroll test uses the narrow variant of the
 * list.
 */
import { expect, test } from './workbench.ts';

test('the arrow keys skip a disabled tab, and Enter selects a tab', async ({
  page,
  openSection,
}) => {
  const section = await openSection('tabs');
  const list = section.locator('app-tab-list').first();
  const tab = (name: RegExp) => list.getByRole('tab', { name });
  await list.getByRole('tablist').focus();
  await page.keyboard.press('ArrowRight');
  await expect(tab(/Unanswered/)).toBeFocused();
  await page.keyboard.press('ArrowRight');
  await expect(tab(/Colleagues/)).toBeFocused();
  // The arrow keys move only the focus. The selection stays on the old tab until Enter is pressed.
  await expect(tab(/Recent/)).toHaveAttribute('aria-selected', 'true');
  await page.keyboard.press('Enter');
  await expect(tab(/Colleagues/)).toHaveAttribute('aria-selected', 'true');
});

test('the arrow buttons scroll a narrow list of tabs', async ({ openSection }) => {
  const section = await openSection('tabs');
  const list = section.locator('app-tab-list.narrow').first();
  const left = list.getByRole('button', { name: 'Scroll left' });
  const right = list.getByRole('button', { name: 'Scroll right' });
  await right.waitFor(); // The arrow buttons appear after the tabs.
  await expect(left).toHaveCount(0);
  // The right button disappears at the end of the list, which ends the loop. Without the pause
  // below, the count could be taken during a scroll, when the button is about to vanish, and the
  // next click would find nothing.
  while (await right.count()) {
    await right.click();
    await expect(left).toBeVisible();
    await list.page().waitForTimeout(400); // The list scrolls smoothly.
  }
  await expect(list.getByRole('tab', { name: 'Campaign calls' })).toBeInViewport({ ratio: 1 });
  // The selected tab must come back into view by itself, because nothing scrolls the list after
  // this change.
  await list.evaluate((element) => (element.style.width = '220px')); // As in a smaller window.
  await expect(list.getByRole('tab', { selected: true })).toBeInViewport({ ratio: 1 });
});

test('the options menu works by keyboard, and explains a disabled option', async ({
  page,
  openSection,
}) => {
  const section = await openSection('tabs');
  const list = section.locator('app-tab-list').first();
  await list.getByRole('button', { name: 'More actions' }).focus();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('menuitem', { name: 'Add client' })).toBeFocused();
  // The block is repeated until the tooltip shows. Moving the pointer away first makes each
  // attempt a new hover, and the short timeout inside leaves time for further attempts.
  await expect(async () => {
    await page.mouse.move(0, 0); // A menu ignores the pointer while it opens.
    await page.getByRole('menuitem', { name: 'Export clients' }).hover({ force: true });
    await expect(page.getByRole('tooltip')).toHaveText('There are no clients yet', {
      timeout: 3000,
    });
  }).toPass();
  // The keyboard must still work in the menu after the hover. The option chosen this way closes
  // the menu and selects the Unanswered tab.
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('menu')).toHaveCount(0);
  await expect(page.getByRole('tooltip')).toHaveCount(0);
  await expect(list.getByRole('tab', { name: /Unanswered/ })).toHaveAttribute(
    'aria-selected',
    'true',
  );
});
