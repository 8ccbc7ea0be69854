import type { Page } from 'playwright-core';
import type { Cloud } from '../../dev/cloud/index.ts';
import { openRoute } from './workplace.ts';

/** Resolves when all saved clients have loaded. Call this before opening the page. */
export const waitForClients = (page: Page): Promise<unknown> =>
  page.waitForEvent('console', {
    predicate: (line) => line.text().includes('] Cached '),
    timeout: 120_000,
  });

/** Logs in as the first user and waits until all saved clients have loaded. */
export async function openAgentPage(page: Page, cloud: Cloud): Promise<void> {
  const clientsLoaded = waitForClients(page);
  await openRoute(page, cloud, 'agent');
  await clientsLoaded;
}

/**
 * Opens a conversation, and fills the tab "Unanswered" with a message from each automatic contact.
 */
export async function fillAgentPage(page: Page, cloud: Cloud): Promise<void> {
  await page.locator('[role=tab]#Unanswered').click();
  await page.locator('#Unanswered-list [role=listitem]').first().click();
  await page.locator('app-communication-thread app-communication-item').first().waitFor();
  const senders = cloud.scenario.contacts
    .all()
    .filter(({ isAutomatic }) => isAutomatic)
    .map(({ channels }) => channels[0]?.phone)
    .filter((phone) => phone !== undefined);
  for (const from of senders) {
    cloud.control.receiveMessage({ from, to: '+15125550100', text: 'Hello' });
  }
  const hasAllRows = (count: number) => {
    const list = document.querySelector<HTMLElement>('#Unanswered-list .cdk-virtual-scroll-spacer');
    const row = document.querySelector<HTMLElement>('#Unanswered-list [role=listitem]');
    return !!list && !!row && list.offsetHeight >= count * row.offsetHeight;
  };
  await page.waitForFunction(hasAllRows, senders.length, { timeout: 300_000 });
  await page.waitForTimeout(1000); // Gives the page time to render the last rows.
}
