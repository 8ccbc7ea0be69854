/*
 * Tests when tooltips and a hover menu open, where they are placed and when they close. The tests
 * move the real pointer or the focus and then look for the tooltip in the whole page, not in the
 * section. Moving the pointer to the corner at 0, 0 serves as leaving the element.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './workbench.ts';

const tooltip = (page: Page) => page.getByRole('tooltip');
/**
 * Playwright returns null as the box of an element that isn't visible. The error here spares the
 * callers a null check and names the cause.
 */
const box = async (locator: ReturnType<typeof tooltip>) => {
  const rectangle = await locator.boundingBox();
  if (!rectangle) throw new Error('Nothing is shown');
  return rectangle;
};

test('a tooltip appears on hover, moves with its element and disappears', async ({
  page,
  openSection,
}) => {
  const section = await openSection('tooltips');
  const host = section.getByRole('button', { name: 'Move' });
  await host.hover();
  await expect(tooltip(page)).toHaveText('Follows its host');
  const before = await box(tooltip(page));
  // Moves the element only a little, so that the pointer is still over it.
  await host.evaluate((element) => (element.style.transform = 'translateY(10px)'));
  // The tooltip has to follow by exactly the 10 pixels of the transform, so a start at y = 200
  // must become 210.
  await expect.poll(async () => (await box(tooltip(page))).y).toBe(before.y + 10);
  await page.mouse.move(0, 0);
  await expect(tooltip(page)).toHaveCount(0);
});

test('a tooltip at the edge of the window opens below its element and stays inside the window', async ({
  page,
  openSection,
}) => {
  const section = await openSection('tooltips');
  const host = section.getByRole('button', { name: 'Edge' });
  // Only 4 pixels remain above the button, too few for a tooltip, so it has to open below.
  await host.evaluate((element) => {
    element.style.cssText = 'position: fixed; top: 4px; right: 4px';
  });
  await host.hover();
  const [tooltipBox, hostBox] = [await box(tooltip(page)), await box(host)];
  // The tooltip may overlap the button by up to 2 pixels. With a precision of 0, the right edges
  // on the next line may differ by less than half a pixel.
  expect(tooltipBox.y).toBeGreaterThanOrEqual(hostBox.y + hostBox.height - 2);
  expect(tooltipBox.x + tooltipBox.width).toBeCloseTo(hostBox.x + hostBox.width, 0);
});

test('a focused field keeps its tooltip, a disabled element has none, and HTML in data is escaped', async ({
  page,
  openSection,
}) => {
  const section = await openSection('tooltips');
  await section.getByPlaceholder('On focus').click();
  // With the pointer gone, only the focus can keep the tooltip open.
  await page.mouse.move(0, 0);
  await expect(tooltip(page)).toHaveText('At least 8 characters');
  await page.keyboard.press('Tab');
  await expect(tooltip(page)).toHaveCount(0);

  const disabled = section.getByRole('button', { name: 'Disabled' });
  await expect(disabled).not.toHaveClass(/has-tooltip/);
  await disabled.hover({ force: true });
  await section.getByRole('button', { name: 'Data' }).hover();
  // The text must match literally, so the tag has to appear as characters. The locator also
  // accepts only one tooltip, so one left over from the disabled button would fail the test.
  await expect(tooltip(page)).toHaveText('<img src=x> & "friends"');
});

test('a hover menu stays open while the pointer is inside', async ({ page, openSection }) => {
  const section = await openSection('tooltips');
  const trigger = section.getByRole('button', { name: 'Hover menu' });
  const content = page.getByText('Opened by the pointer');
  await trigger.hover();
  await expect(content).toBeVisible();
  await trigger.click();
  await content.hover();
  await page.waitForTimeout(300); // Longer than a menu takes to close.
  await expect(content).toBeVisible();
  await page.mouse.move(0, 0);
  await expect(content).toHaveCount(0);
});
