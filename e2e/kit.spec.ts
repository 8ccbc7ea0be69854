/*
 * Tests animated removal, a content slider and a list that scrolls to its selected entry. Each
 * test opens its own section and works through the section's buttons.
 */
import { expect, test } from './workbench.ts';

test('a panel fades out before it is removed', async ({ openSection }) => {
  const section = await openSection('animations');
  const panel = section.locator('.stage .demo-panel');
  const toggle = section.getByRole('button', { name: 'Toggle Fade In' });
  await toggle.click();
  await expect(panel).toBeVisible();
  await toggle.click();
  // The class can be seen only while the panel is still in the page, so this check must come
  // before the one for its removal.
  await expect(panel).toHaveClass(/fade-out/);
  await expect(panel).toHaveCount(0);
});

test('a slider has no button beyond its first and last slide, and stops the video of a hidden slide', async ({
  page,
  openSection,
}) => {
  const section = await openSection('inline-content-slider');
  const previous = section.getByRole('button', { name: 'Previous' });
  const next = section.getByRole('button', { name: 'Next' });
  await expect(previous).toHaveCount(0);
  await next.click();
  await next.click();
  await expect(section.getByText('Rand content')).toBeVisible();
  await expect(next).toHaveCount(0);
  await section.getByRole('button', { name: 'Slide 1' }).click();
  // A handle keeps referring to this same element, even if the new address below takes it out of
  // the page. A locator would search the page again.
  const video = await section
    .locator('video')
    .evaluateHandle((element) => element as HTMLVideoElement);
  await page.evaluate(() => (location.hash = '#/components/kit'));
  await expect.poll(() => video.evaluate((element) => element.paused)).toBe(true);
});

test('a list always opens with its selected entry in view', async ({ openSection }) => {
  const section = await openSection('auto-scroll');
  const chosen = section.locator('.chosen');
  await expect(chosen).toBeInViewport({ ratio: 1 });
  for (let time = 0; time < 2; time++) {
    await section.getByRole('button', { name: 'Open again' }).click();
    const [entry, list] = [await chosen.boundingBox(), await section.locator('ul').boundingBox()];
    // The entry must lie exactly 15 pixels below the top of the list each time. Missing boxes
    // count as 0, so if both are missing, the difference is 0 and the test fails.
    expect((entry?.y ?? 0) - (list?.y ?? 0)).toBe(15);
  }
});
