import { type BrowserContext, expect, type Page } from '@playwright/test';
import { findChromium } from '../dev/chromium/find-chromium.ts';
import { localPageSwitches } from '../dev/cloud/switches.ts';
import { type Cloud } from '../dev/cloud/index.ts';
import { type Login, signIn, test as base, type User } from './cloud.ts';

type PageFixtures = {
  /** Logs in as the first user with the role, opens the agent's page, and returns the user. */
  logIn: (roleId?: string) => Promise<User>;
  /**
   * Logs in a second user in a separate browser context. Resolves when the user's page receives
   * events or, for a new employee, immediately after the login.
   */
  openAs: (roleIdOrLogin: string | Login) => Promise<{ page: Page; user: User }>;
};

const isNewcomer = ({ onboardingState }: User): boolean => onboardingState === 1;

/** Signs in and opens the agent's page. New employees stay on the welcome page. */
async function openWorkplace(
  page: Page,
  cloud: Cloud,
  roleIdOrLogin?: string | Login,
): Promise<User> {
  await page.goto(`${cloud.address}/ContactCenter/`);
  const user = await signIn(page, cloud, roleIdOrLogin);
  if (isNewcomer(user)) return user;
  await page.locator('app-header').waitFor();
  await page.goto(`${cloud.address}/ContactCenter/#/agent`);
  // The header appears before the page has finished loading.
  await page.locator('app-agent-workplace-page').waitFor();
  return user;
}

/** Makes the page render as late as on a busy computer. */
function renderLate(): void {
  const { setTimeout: startTimer, requestAnimationFrame: requestFrame } = window;
  Object.assign(window, {
    setTimeout: (task: TimerHandler, ms = 0, ...rest: unknown[]) =>
      startTimer(task, ms === 0 ? 40 : ms, ...rest),
    requestAnimationFrame: (task: FrameRequestCallback) =>
      requestFrame(() => requestFrame(() => requestFrame(task))),
  });
}

export async function renderLateIfRequested(context: BrowserContext): Promise<void> {
  if (process.env['BREVANE_RENDER_LATE']) await context.addInitScript(renderLate);
}

/** An agent's page receives all events when it has subscribed to this many realtime channels. */
const CHANNELS_OF_A_PAGE = 5;
const listListeners = ({ control }: Cloud): string[] =>
  control
    .realtimeClients()
    .filter(({ channels }) => channels.length >= CHANNELS_OF_A_PAGE)
    .map(({ userGuid }) => userGuid);

/** Waits until exactly `pages` open pages receive realtime events. */
export const waitForEvents = (cloud: Cloud, pages: number): Promise<void> =>
  expect.poll(() => listListeners(cloud)).toHaveLength(pages);

/** For tests in an ordinary browser, without the desktop client. */
export const test = base.extend<PageFixtures>({
  launchOptions: [
    async ({}, use) => use({ executablePath: findChromium(), args: localPageSwitches }),
    { scope: 'worker' },
  ],
  // The softphone connects to the cloud, whose certificate is self-signed.
  ignoreHTTPSErrors: true,
  // This is the sample company's time zone. In any other time zone, the header shows a notice.
  timezoneId: 'America/Chicago',
  context: async ({ context }, use) => {
    await renderLateIfRequested(context);
    await use(context);
  },
  logIn: async ({ page, cloud }, use) => {
    await use((roleId) => openWorkplace(page, cloud, roleId));
  },
  openAs: async ({ browser, cloud }, use) => {
    const contexts: BrowserContext[] = [];
    await use(async (roleIdOrLogin) => {
      const context = await browser.newContext();
      contexts.push(context);
      await renderLateIfRequested(context);
      const page = await context.newPage();
      const user = await openWorkplace(page, cloud, roleIdOrLogin);
      if (!isNewcomer(user)) await expect.poll(() => listListeners(cloud)).toContain(user.guid);
      return { page, user };
    });
    for (const context of contexts) await context.close();
  },
});

export { expect };
