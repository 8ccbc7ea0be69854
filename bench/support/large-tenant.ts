import type { Page } from 'playwright-core';
import type { Cloud } from '../../dev/cloud/index.ts';
import { openRoute } from './workplace.ts';

/** Resolves when all saved clients have come. Call it before the page opens. */
export const waitForClients = (page: Page): Promise<unknown> =>
  page.waitForEvent('console', {
    predicate: (line) => line.text().includes('] Cached '),
    timeout: 120_000,
  });

/** Logs the first user in, and waits until all saved clients have come. */
export async function openAgentPage(page: Page, cloud: Cloud): Promise<void> {
  const stored = waitForClients(page);
  await openRoute(page, cloud, 'agent');
  await stored;
}

/** The page learns of the clients whom nobody has saved as they write. */
export async function fillAgentPage(page: Page, cloud: Cloud): Promise<void> {
  const to = '+15125550100';
  const row = page.getByRole('listitem').first();
  await row.click();
  const thread = page.locator('app-communication-thread');
  // What comes after the history has loaded can only come by events.
  await thread.locator('app-communication-item').first().waitFor();
  const opened = cloud.scenario.contacts.get((await row.getAttribute('id-test')) ?? '');
  for (const { isAutomatic, channels } of cloud.scenario.contacts.all()) {
    const from = channels[0]?.phone;
    if (isAutomatic && from) cloud.control.receiveMessage({ from, to, text: 'Hello' });
  }
  const from = opened?.channels[0]?.phone ?? '';
  cloud.control.receiveMessage({ from, to, text: 'That was all' });
  await thread.getByText('That was all').waitFor({ timeout: 300_000 });
}
