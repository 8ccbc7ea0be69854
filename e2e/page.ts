import { type BrowserContext, expect, type Page } from '@playwright/test';
import { findChromium } from '../dev/chromium/find-chromium.ts';
import { localPageSwitches } from '../dev/cloud/switches.ts';
import { type Cloud } from '../dev/cloud/index.ts';
import { type Login, signIn, test as base, type User } from './cloud.ts';

type PageFixtures = {
  /**
   * Logs in through the console, as the first user of that role, and answers whom. Then it opens the
   * agent's page, on which most journeys begin, also for supervisors.
   */
  logIn: (roleId?: string) => Promise<User>;
  /**
   * Opens the agent's page for a second person, in a browser of their own, and waits until events reach it.
   * The person is the first user of a role, or the owner of a login. New employees see the welcome page.
   */
  openAs: (who: string | Login) => Promise<{ page: Page; user: User }>;
};

const isNewcomer = ({ onboardingState }: User): boolean => onboardingState === 1;

/** Signs in, and waits until the agent's page is there. */
async function enter(page: Page, cloud: Cloud, who?: string | Login): Promise<User> {
  await page.goto(`${cloud.address}/ContactCenter/`);
  const user = await signIn(page, cloud, who);
  if (isNewcomer(user)) return user;
  await page.locator('app-header').waitFor();
  await page.goto(`${cloud.address}/ContactCenter/#/agent`);
  // The header comes first; until the screen has, the page still starts.
  await page.locator('app-agent-workplace-page').waitFor();
  return user;
}

/** An agent's page misses events until it has joined all of its channels. */
const CHANNELS_OF_A_PAGE = 5;
const listListeners = ({ control }: Cloud): string[] =>
  control
    .realtimeClients()
    .filter(({ channels }) => channels.length >= CHANNELS_OF_A_PAGE)
    .map(({ userGuid }) => userGuid);

/** Waits until events reach this many agent's pages. */
export const waitForEvents = (cloud: Cloud, pages: number): Promise<void> =>
  expect.poll(() => listListeners(cloud)).toHaveLength(pages);

/** For journeys through the page alone, as the web console serves it to any browser. */
export const test = base.extend<PageFixtures>({
  launchOptions: [
    async ({}, use) => use({ executablePath: findChromium(), args: localPageSwitches }),
    { scope: 'worker' },
  ],
  // The softphone's connections are secured by the cloud's own certificate.
  ignoreHTTPSErrors: true,
  // That of the company's people: with another one the header shows a notice.
  timezoneId: 'America/Chicago',
  logIn: async ({ page, cloud }, use) => {
    await use((roleId) => enter(page, cloud, roleId));
  },
  openAs: async ({ browser, cloud }, use) => {
    const contexts: BrowserContext[] = [];
    await use(async (who) => {
      const context = await browser.newContext();
      contexts.push(context);
      const page = await context.newPage();
      const user = await enter(page, cloud, who);
      if (!isNewcomer(user)) await expect.poll(() => listListeners(cloud)).toContain(user.guid);
      return { page, user };
    });
    for (const context of contexts) await context.close();
  },
});

export { expect };
