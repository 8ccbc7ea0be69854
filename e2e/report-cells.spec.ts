import type { Locator, Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';
import { expect, test } from './page.ts';

const openReport = async (page: Page, cloud: Cloud, id: string): Promise<void> => {
  await page.goto(`${cloud.address}/ContactCenter/#/reports/${id}`);
};
const table = (page: Page): Locator => page.locator('app-results-table');
const scroll = (page: Page, to: { top?: number; left?: number }): Promise<void> =>
  table(page)
    .locator('.viewport')
    .evaluate((viewport, to) => viewport.scrollTo(to), to);

async function search(page: Page, type: string, text: string): Promise<void> {
  await page.getByRole('button', { name: 'Settings' }).click();
  await page.getByRole('menuitemradio', { name: type }).click();
  await page.getByRole('searchbox').fill(text);
}

test('a voicemail deleted in the player tells so in its row, which was out of view', async ({
  page,
  cloud,
  logIn,
}) => {
  const { name } = await logIn();
  await openReport(page, cloud, 'callLog');
  await search(page, 'Voicemail transcription', 'water heater');
  const record = table(page).locator('app-record-cell').first();
  await record.getByRole('button', { name: 'Read transcription' }).click();
  await expect(page.locator('.text-highlight-search')).toHaveText('water heater');
  await page.keyboard.press('Escape');
  await record.getByRole('button', { name: 'Play' }).click();

  await scroll(page, { top: 100_000 });
  const player = page.getByRole('region', { name: 'Player' });
  await player.getByRole('button', { name: 'Delete record' }).click();
  await expect(player).toHaveCount(0);
  await scroll(page, { top: 0 });
  await expect(record).toContainText('Deleted voicemail');
  await record.getByRole('button', { name: 'Who deleted the voicemail' }).click();
  await expect(page.getByRole('menu')).toContainText(name);
});
