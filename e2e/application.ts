import { test as base } from '@playwright/test';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { StartedApplication } from '../dev/chromium/started-application.ts';
import { root } from '../tools/processes.ts';

const hostScript = join(root, 'dist', 'app', 'main', 'index.js');
const internalOrigin = 'https://desktop.brevane.example/';

async function start(commandLine: string[]) {
  const application = await StartedApplication.start(hostScript, ...commandLine);
  return Object.assign(application, {
    mainWindow: () =>
      application.findPage((url) => url.startsWith(internalOrigin) && !url.endsWith('/loading')),
    loginWindow: () =>
      application.findPage((url) => /^https?:/.test(url) && !url.startsWith(internalOrigin)),
  });
}
export type Application = Awaited<ReturnType<typeof start>>;

/**
 * Starts the built application with these arguments and switches. All starts of a test share a user-data folder:
 * a further one while the first runs is a second start, one after its end is a restart.
 */
type StartApplication = (...commandLine: string[]) => Promise<Application>;

export const test = base.extend<{ startApplication: StartApplication }>({
  startApplication: async ({}, use, testInfo) => {
    const dataFolder = await mkdtemp(join(tmpdir(), 'brevane-'));
    const started: Application[] = [];
    await use(async (...commandLine) => {
      const application = await start([`--user-data-dir=${dataFolder}`, ...commandLine]);
      started.push(application);
      return application;
    });
    for (const application of started) {
      await application.end();
      if (testInfo.status === testInfo.expectedStatus) continue;
      await testInfo.attach('host.log', { body: application.log, contentType: 'text/plain' });
    }
    // The browser goes on writing for a moment after its end was asked for.
    await rm(dataFolder, { recursive: true, force: true, maxRetries: 20, retryDelay: 100 });
  },
});

export { expect } from '@playwright/test';
