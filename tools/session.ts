import { startCloud, type Cloud } from '../dev/cloud/index.ts';
import { describeLogins } from '../dev/cloud/logins.ts';
import type { Launcher, OpenApplication } from './application.ts';
import { giveUp } from './processes.ts';

const port = Number(process.env['BREVANE_PORT'] ?? 4400);

/** Starts a local cloud, and simulates calls and messages from clients. */
export async function startLocalCloud(): Promise<Cloud> {
  // The key is always the same, so that logins stay valid after a restart.
  const options = { port, securePort: port + 1, tokenKey: 'this computer only' };
  const cloud = await startCloud(options).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'EADDRINUSE') throw error;
    return giveUp(
      `Brevane may be running already: port ${port} or ${port + 1} is taken. BREVANE_PORT names another.`,
    );
  });
  const eventsPerSecond = 0.3;
  cloud.control.setActivity(eventsPerSecond);
  return cloud;
}

/** Opens the application if there is a display, and prints the page's address for browsers. */
export function openApplication(launcher: Launcher, cloud: Cloud): OpenApplication | undefined {
  const application = launcher.open(cloud.switches);
  const pageAddress = `${cloud.address}/ContactCenter/`;
  console.log(`
${application ? 'Brevane is open. The same page in any browser:' : 'There is no display here. Open this in any browser:'}
  ${pageAddress}

Sign in with the password "brevane" as
${describeLogins(cloud.scenario)}

Ctrl+C ends everything.`);
  return application;
}

/** Waits until the user quits the application or presses Ctrl+C. */
export async function waitForEnd(application: OpenApplication | undefined): Promise<void> {
  const interrupted = new Promise<void>((resolve) => {
    process.once('SIGINT', () => resolve());
    process.once('SIGTERM', () => resolve());
  });
  if (application) await Promise.race([interrupted, application.ended]);
  else await interrupted;
}
