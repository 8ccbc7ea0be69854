/*
 * Tests the search field, the highlighting of matches in a long line and the shortening of links.
 * The tests type into fields of the search section and compare the visible text with the full
 * text. They also check when a hint tooltip and the invalid state appear.
 */
import { expect, test } from './workbench.ts';

test('a long line is cut so that the match is visible, and is complete again without a search', async ({
  openSection,
}) => {
  const section = await openSection('search');
  const search = section.getByRole('searchbox').first();
  const line = section.locator('.line');
  const mark = line.locator('.text-highlight-search');

  await search.fill('eleven');
  await expect(mark).toHaveText('eleven');
  // The leading ellipsis shows that the start of the line was cut off to bring the match into
  // view.
  await expect(line).toHaveText(/^….*eleven$/);
  await section.getByRole('button', { name: 'Other message' }).click();
  // The search still holds 'eleven' here, yet the other message is expected from its first word to
  // its last.
  await expect(line).toHaveText(/^Please send the invoice .* Green Valley$/);
  await search.fill('green');
  await expect(mark).toBeInViewport({ ratio: 1 });
  await search.press('Escape');
  await expect(line).toHaveText(/^Please send the invoice .* Green Valley$/);
  await expect(mark).toHaveCount(0);
});

test('a search field is marked as invalid only after the user has left it', async ({
  page,
  openSection,
}) => {
  const section = await openSection('search');
  const field = section.getByRole('searchbox', { name: 'With hint' }).first();
  await field.fill('longer than twenty characters');
  await expect(page.getByRole('tooltip')).toHaveText('Up to 20 characters');
  // The hint already shows for these 29 characters, but the invalid state has to wait until Tab
  // moves the focus away.
  await expect(field).toHaveAttribute('aria-invalid', 'false');
  await field.press('Tab');
  await expect(field).toHaveAttribute('aria-invalid', 'true');
  await expect(page.getByRole('tooltip')).toHaveCount(0);
});

test('a long address is shortened in the middle, and its tooltip shows all of it', async ({
  page,
  openSection,
}) => {
  const section = await openSection('search');
  const link = section.getByRole('link').first();
  const address = 'https://shop.example/orders?customer=10442&sort=date&year=2026,';
  // Of the 63 characters, the first 29 and the last 15 remain around the ellipsis. The href keeps
  // the full address.
  await expect(link).toHaveText('https://shop.example/orders?c…date&year=2026,');
  await expect(link).toHaveAttribute('href', address);
  await link.hover();
  await expect(page.getByRole('tooltip')).toHaveText(address);
});
