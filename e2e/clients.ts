import { expect, type Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';

export type Client = { id: string; name: string; phone: string };

/** Returns two clients with a single phone number each. */
export function listClients({ scenario }: Cloud): [Client, Client] {
  const clients = scenario.contacts.all().flatMap((contact) => {
    const [phone, ...others] = contact.channels.flatMap((channel) => channel.phone ?? []);
    const { id, firstName, lastName, isAutomatic } = contact;
    return !phone || others.length > 0 || isAutomatic
      ? []
      : { id, phone, name: `${firstName} ${lastName}`.trim() };
  });
  const [first, second] = clients;
  if (!first || !second) throw new Error('The company has no clients');
  return [first, second];
}

/** Opens a client by a link to the agent's page. */
export async function openClient(page: Page, { id }: Client, query = ''): Promise<void> {
  const { origin, pathname } = new URL(page.url());
  const address = `${origin}${pathname}#/agent?interactionTab=Clients&interactionId=${id}${query}`;
  await page.goto(address);
  // While the client loads, the previous client is still visible.
  await expect(page.locator(`[id-test="${id}"] [aria-current=true]`)).toBeVisible();
  await expect(page.getByRole('textbox', { name: 'Message' })).toBeVisible();
}
