import { test as base } from '@playwright/test';
import { startCloud, type Cloud } from '../dev/cloud/index.ts';
import { findChromium } from '../tools/chromium.ts';

type User = Cloud['scenario']['users'] extends Map<string, infer Value> ? Value : never;

type PageFixtures = {
  /** A local cloud for this test alone. */
  cloud: Cloud;
  /** Logs in through the console, as the first user of that role, and answers whom. */
  logIn: (roleId?: string) => Promise<User>;
};

/** For journeys through the page alone, as the web console serves it to any browser. */
export const test = base.extend<PageFixtures>({
  launchOptions: [
    async ({}, use) =>
      use({
        executablePath: findChromium(),
        args: ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE localhost'],
      }),
    { scope: 'worker' },
  ],
  cloud: async ({}, use) => {
    const cloud = await startCloud();
    await use(cloud);
    await cloud.stop();
  },
  logIn: async ({ page, cloud }, use) => {
    await use(async (roleId = 'TenantAdmin') => {
      const user = [...cloud.scenario.users.values()].find(
        (candidate) =>
          candidate.roleId === roleId && !candidate.hasTwoFactor && !candidate.isDeleted,
      );
      if (!user) throw new Error(`Nobody has the role ${roleId}`);
      await page.goto(`${cloud.address}/ContactCenter/`);
      await page.getByLabel('E-mail').fill(user.email);
      await page.getByLabel('Password').fill(user.password);
      await page.keyboard.press('Enter');
      await page.locator('app-header').waitFor();
      await page.waitForURL((url) => !url.hash.includes('webtoken'));
      return user;
    });
  },
});

export { expect } from '@playwright/test';
