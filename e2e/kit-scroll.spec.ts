/*
 * Tests how a scroll area reports hidden content through CSS classes on app-scrollbar. Each test
 * sets a scroll position on the inner viewport and then waits for the classes on the outer element
 * to follow. The first test covers top and bottom, the second also left and right.
 */
import { expect, test } from './workbench.ts';

test('a scroll area marks the edges where content is hidden', async ({ openSection }) => {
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

test('a table marks all four edges where content is hidden', async ({ openSection }) => {
  const section = await openSection('scroll-table');
  const scrollbar = section.locator('app-scrollbar');
  // Splitting 'table-overflow-left' gives ['', 'left'], so index 1 is the side. Other class names
  // have no index 1, and flatMap drops the empty array. Sorting makes the result independent of
  // the order of the classes.
  const hiddenSides = () =>
    scrollbar.evaluate(({ classList }) =>
      [...classList].flatMap((name) => name.split('table-overflow-')[1] ?? []).sort(),
    );
  const scrollTo = (top: number, left: number) =>
    scrollbar.locator('.viewport').evaluate((element, place) => element.scrollTo(place), {
      top,
      left,
    });
  await expect.poll(hiddenSides).toEqual(['bottom', 'right']);
  await scrollTo(40, 40);
  await expect.poll(hiddenSides).toEqual(['bottom', 'left', 'right', 'top']);
  // The browser limits 9999 to the largest possible offset, so this reaches the bottom right
  // corner.
  await scrollTo(9999, 9999);
  await expect.poll(hiddenSides).toEqual(['left', 'top']);
});
