import { expect, test } from './workbench.ts';

test('a scrolling area tells on which sides more lies hidden', async ({ openSection }) => {
  const section = await openSection('scroll');
  const scrollbar = section.locator('app-scrollbar').first();
  const viewport = scrollbar.locator('.viewport');
  await expect(scrollbar).toHaveClass(/overflow-bottom/);
  await expect(scrollbar).not.toHaveClass(/overflow-top/);
  await viewport.evaluate((element) => (element.scrollTop = 50));
  await expect(scrollbar).toHaveClass(
    /overflow-top.*overflow-bottom|overflow-bottom.*overflow-top/,
  );
  await viewport.evaluate((element) => (element.scrollTop = element.scrollHeight));
  await expect(scrollbar).not.toHaveClass(/overflow-bottom/);
  await viewport.evaluate((element) => element.replaceChildren('Little text'));
  await expect(scrollbar).not.toHaveClass(/overflow-/);
});
