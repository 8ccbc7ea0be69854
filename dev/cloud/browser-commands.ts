import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { runInNewContext } from 'node:vm';
import { localizeConfig } from './console/application.ts';
import { type Cloud, startCloud } from './index.ts';
import { type TelephonyControl } from './telephony/telephony.model.ts';

const configFile = join(import.meta.dirname, '../../renderer/ContactCenter/app.config');

/** Tests that replace all data use a second cloud, so that they don't disturb tests with calls. */
type Purpose = 'calls' | 'data';
const runningClouds = new Map<Purpose, Promise<Cloud>>();

/** Returns the cloud for `purpose`, and starts it on the first call. */
function getCloud(purpose: Purpose): Promise<Cloud> {
  const cloud = runningClouds.get(purpose) ?? startCloud();
  runningClouds.set(purpose, cloud);
  return cloud;
}

/** Runs the page's configuration script, which writes the configuration to `window.config`. */
async function readPageConfig(cloudAddress: string): Promise<object> {
  const configScript = localizeConfig(await readFile(configFile, 'utf8'), cloudAddress);
  const simulatedWindow = { config: {} };
  runInNewContext(configScript, { window: simulatedWindow });
  return { ...simulatedWindow.config };
}

/** The page's tests run in a browser and control the local cloud through these commands. */
export const cloudCommands = {
  /** Returns the data that a user's page and softphone need to connect to the cloud. */
  async cloudSession(_context: unknown, userIndex: number) {
    const { address, control, scenario } = await getCloud('calls');
    const user = [...scenario.users.values()][userIndex];
    if (!user) throw new Error(`There is no user ${userIndex}`);
    return {
      config: await readPageConfig(address),
      webToken: control.issueToken({ email: user.email, kind: 'web' }),
      userGuid: user.guid,
      extension: user.extension,
      line: [...scenario.lines.values()].find(({ userGuid }) => userGuid === user.guid),
      telephony: scenario.telephony,
    };
  },
  async telephony(
    _context: unknown,
    name: keyof TelephonyControl,
    argument?: unknown,
  ): Promise<unknown> {
    const { telephony } = await getCloud('calls');
    return telephony[name](argument as never);
  },
  /** Returns the address of a cloud whose data the test may replace. */
  async dataCloudAddress(): Promise<string> {
    const { address } = await getCloud('data');
    return address;
  },
};

export async function stopClouds(): Promise<void> {
  const clouds = await Promise.all(runningClouds.values());
  runningClouds.clear();
  await Promise.all(clouds.map((cloud) => cloud.stop()));
}
