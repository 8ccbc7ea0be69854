import { expect, type Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';

export type Client = { id: string; name: string; phone: string };

/** Returns two saved clients who have exactly one phone number each. */
export function findTwoClients({ scenario }: Cloud): [Client, Client] {
  const clients: Client[] = [];
  for (const { id, firstName, lastName, channels, isAutomatic } of scenario.contacts.all()) {
    const [phone, ...otherPhones] = channels.flatMap((channel) => channel.phone ?? []);
    if (!phone || otherPhones.length > 0 || isAutomatic) continue;
    clients.push({ id, phone, name: `${firstName} ${lastName}`.trim() });
  }
  const [firstClient, secondClient] = clients;
  if (!firstClient || !secondClient) throw new Error('The company has no clients');
  return [firstClient, secondClient];
}

/** Opens the agent's page with the client's conversation. */
export async function openClient(page: Page, { id }: Client, query = ''): Promise<void> {
  const { origin, pathname } = new URL(page.url());
  const address = `${origin}${pathname}#/agent?interactionTab=Clients&interactionId=${id}${query}`;
  await page.goto(address);
  // While the client loads, the previous client is still visible.
  await expect(page.locator(`[id-test="${id}"] [aria-current=true]`)).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Message' })).toBeVisible();
}
