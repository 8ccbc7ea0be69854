import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { StartedApplication } from '../dev/chromium/started-application.ts';
import { type Cloud } from '../dev/cloud/index.ts';
import { simulatedDevices } from '../dev/cloud/switches.ts';
import { root } from '../tools/processes.ts';
import { signIn, test as base } from './cloud.ts';

const hostScript = join(root, 'dist', 'app', 'main', 'index.js');
const internalOrigin = 'https://desktop.brevane.example/';

const isMainPage = (url: string): boolean =>
  url.startsWith(internalOrigin) && !url.endsWith('/loading');
const isLoginPage = (url: string): boolean =>
  /^https?:/.test(url) && !url.startsWith(internalOrigin);

async function startWithWindows(cloud: Cloud, commandLine: string[]) {
  const switches = [...cloud.switches, ...simulatedDevices, ...commandLine];
  const application = await StartedApplication.start(hostScript, ...switches);
  const loginWindow = () => application.findPage(isLoginPage);
  const mainWindow = () => application.findPage(isMainPage);
  return Object.assign(application, {
    loginWindow,
    mainWindow,
    /** Logs in as the first user with the role. Returns the main window. */
    logIn: async (roleId?: string) => {
      await signIn(await loginWindow(), cloud, roleId);
      const main = await mainWindow();
      await main.locator('app-header').waitFor();
      return main;
    },
  });
}
export type Application = Awaited<ReturnType<typeof startWithWindows>>;

type ApplicationFixtures = {
  /**
   * Starts the built application with these arguments. Call this again to start a second instance
   * or, after closing the application, to restart it with the same user data.
   */
  startApplication: (...commandLine: string[]) => Promise<Application>;
};

export const test = base.extend<ApplicationFixtures>({
  startApplication: async ({ cloud }, use, testInfo) => {
    const dataFolder = await mkdtemp(join(tmpdir(), 'brevane-'));
    const started: Application[] = [];
    await use(async (...commandLine) => {
      const application = await startWithWindows(cloud, [
        `--user-data-dir=${dataFolder}`,
        ...commandLine,
      ]);
      started.push(application);
      return application;
    });
    for (const application of started) {
      await application.end();
      if (testInfo.status === testInfo.expectedStatus) continue;
      await testInfo.attach('host.log', { body: application.log, contentType: 'text/plain' });
    }
    // The browser keeps writing files for a moment after it has been closed.
    const options = { recursive: true, force: true, maxRetries: 20, retryDelay: 100 };
    await rm(dataFolder, options);
  },
});

export { expect } from '@playwright/test';
