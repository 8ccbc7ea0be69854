import { findChromium } from '../dev/chromium/find-chromium.ts';
import { localPageSwitches } from '../dev/cloud/switches.ts';
import { signIn, test as base, type User } from './cloud.ts';

type PageFixtures = {
  /**
   * Logs in through the console, as the first user of that role, and answers whom. Then it opens the
   * agent's page, on which most journeys begin, also for supervisors.
   */
  logIn: (roleId?: string) => Promise<User>;
};

/** For journeys through the page alone, as the web console serves it to any browser. */
export const test = base.extend<PageFixtures>({
  launchOptions: [
    async ({}, use) =>
      use({
        executablePath: findChromium(),
        args: localPageSwitches,
      }),
    { scope: 'worker' },
  ],
  // The softphone's connections are secured by the cloud's own certificate.
  ignoreHTTPSErrors: true,
  // That of the company's people: with another one the header shows a notice.
  timezoneId: 'America/Chicago',
  logIn: async ({ page, cloud }, use) => {
    await use(async (roleId) => {
      await page.goto(`${cloud.address}/ContactCenter/`);
      const user = await signIn(page, cloud, roleId);
      await page.locator('app-header').waitFor();
      await page.goto(`${cloud.address}/ContactCenter/#/agent`);
      // The header comes first; until the screen has, the page still starts.
      await page.locator('app-agent-workplace-page').waitFor();
      return user;
    });
  },
});

export { expect } from '@playwright/test';
