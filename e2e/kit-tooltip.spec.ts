import type { Page } from '@playwright/test';
import { expect, test } from './workbench.ts';

const bubble = (page: Page) => page.getByRole('tooltip');
const box = async (locator: ReturnType<typeof bubble>) => {
  const rectangle = await locator.boundingBox();
  if (!rectangle) throw new Error('Nothing is shown');
  return rectangle;
};

test('a bubble comes with the pointer, follows its host and goes', async ({
  page,
  openSection,
}) => {
  const section = await openSection('tooltips');
  const host = section.getByRole('button', { name: 'Move' });
  await host.hover();
  await expect(bubble(page)).toHaveText('Follows its host');
  const before = await box(bubble(page));
  // Not so far that the pointer leaves it.
  await host.evaluate((element) => (element.style.transform = 'translateY(10px)'));
  await expect.poll(async () => (await box(bubble(page))).y).toBe(before.y + 10);
  await page.mouse.move(0, 0);
  await expect(bubble(page)).toHaveCount(0);
});

test('a bubble without room above its host goes below, at the edge it ends with its host', async ({
  page,
  openSection,
}) => {
  const section = await openSection('tooltips');
  const host = section.getByRole('button', { name: 'Edge' });
  await host.evaluate((element) => {
    element.style.cssText = 'position: fixed; top: 4px; right: 4px';
  });
  await host.hover();
  const [bubbleBox, hostBox] = [await box(bubble(page)), await box(host)];
  expect(bubbleBox.y).toBeGreaterThanOrEqual(hostBox.y + hostBox.height - 2);
  expect(bubbleBox.x + bubbleBox.width).toBeCloseTo(hostBox.x + hostBox.width, 0);
});

test('the focus keeps a bubble, a disabled host has none, data shows as it is', async ({
  page,
  openSection,
}) => {
  const section = await openSection('tooltips');
  await section.getByPlaceholder('On focus').click();
  await page.mouse.move(0, 0);
  await expect(bubble(page)).toHaveText('At least 8 characters');
  await page.keyboard.press('Tab');
  await expect(bubble(page)).toHaveCount(0);

  const disabled = section.getByRole('button', { name: 'Disabled' });
  await expect(disabled).not.toHaveClass(/has-tooltip/);
  await disabled.hover({ force: true });
  await section.getByRole('button', { name: 'Data' }).hover();
  await expect(bubble(page)).toHaveText('<img src=x> & "friends"');
});

test('a hover menu opens under the pointer and stays while it is inside', async ({
  page,
  openSection,
}) => {
  const section = await openSection('tooltips');
  const trigger = section.getByRole('button', { name: 'Hover menu' });
  const content = page.getByText('Opened by the pointer');
  await trigger.hover();
  await expect(content).toBeVisible();
  await trigger.click();
  await content.hover();
  await page.waitForTimeout(300); // longer than it takes to close
  await expect(content).toBeVisible();
  await page.mouse.move(0, 0);
  await expect(content).toHaveCount(0);
});
