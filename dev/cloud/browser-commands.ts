import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { runInNewContext } from 'node:vm';
import { localizeConfig } from './console/application.ts';
import { type Cloud, startCloud } from './index.ts';
import { type TelephonyControl } from './telephony/index.ts';

const configFile = join(import.meta.dirname, '../../renderer/ContactCenter/app.config');
let running: Promise<Cloud> | undefined;

/** Commands for the page's tests. All tests share one cloud, which starts with the first command. */
export const cloudCommands = {
  /** What a user's page and softphone need to connect. Users count from 0. */
  async cloudSession(_: unknown, index: number) {
    running ??= startCloud();
    const { address, control, scenario } = await running;
    const user = [...scenario.users.values()][index];
    if (!user) throw new Error(`There is no user ${index}`);
    const window = { config: {} };
    runInNewContext(localizeConfig(await readFile(configFile, 'utf8'), address), { window });
    return {
      config: { ...window.config },
      webToken: control.issueToken({ email: user.email, kind: 'web' }),
      userGuid: user.guid,
      extension: user.extension,
      line: [...scenario.lines.values()].find(({ userGuid }) => userGuid === user.guid),
      telephony: scenario.telephony,
    };
  },
  async telephony(_: unknown, name: keyof TelephonyControl, argument?: unknown): Promise<unknown> {
    running ??= startCloud();
    const { telephony } = await running;
    return telephony[name](argument as never);
  },
};

export async function stopCloud(): Promise<void> {
  const cloud = await running;
  running = undefined;
  await cloud?.stop();
}
