import { expect, type Locator, type Page } from '@playwright/test';
import type { Cloud } from '../dev/cloud/index.ts';

export const softphone = (page: Page): Locator => page.locator('app-webphone');
/** The active call's card. If there are no calls, the softphone's idle card. */
export const card = (page: Page): Locator => page.locator('app-webphone-item:not(.inactive)');
export const press = (page: Page, name: string): Promise<void> =>
  card(page).getByRole('button', { name, exact: true }).click();

/** Returns a function that checks whether the client has heard the agent in the last second. */
export const isHeard = (cloud: Cloud, guid: string, client: string) => (): boolean =>
  (cloud.telephony.listen(guid)[0]?.heard[client]?.['agent'] ?? 0) > 0.02;

/** Waits until the SIP server has registered the softphone, which can then receive calls. */
export async function waitForLine(cloud: Cloud): Promise<void> {
  const isRegistrationHeader = ([name, value]: [string, string]) =>
    name.toLowerCase() === 'cseq' && value.endsWith(' REGISTER');
  const isRegistered = () =>
    cloud.telephony.sipLog().some(({ direction, message }) => {
      const isSuccess = direction === 'sent' && 'status' in message && message.status === 200;
      return isSuccess && message.headers.some(isRegistrationHeader);
    });
  await expect.poll(isRegistered, { timeout: 20_000 }).toBe(true);
}
