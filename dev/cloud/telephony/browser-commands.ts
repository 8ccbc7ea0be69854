/*
 * Gives page tests one shared telephone network, built on the `company` scenario. Both commands
 * store the start promise in `running` before they wait, so commands that overlap share a single
 * start. `stopTelephony` clears `running`, and a later command then builds a new scenario and
 * network.
 */
import { createCertificate } from '../certificate.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { createScenario } from '../scenario/scenarios.ts';
import { startTelephony, type Telephony, type TelephonyControl } from './index.ts';

let running: Promise<Telephony & { scenario: Scenario }> | undefined;

async function start(): Promise<Telephony & { scenario: Scenario }> {
  const scenario = createScenario('company');
  return { scenario, ...(await startTelephony(scenario, await createCertificate())) };
}

/** Lets the page's tests use a telephone network; it starts with the first that asks. */
export const telephonyCommands = {
  /** What the configuration tells a user's softphone; users count from 0. */
  async softphoneSettings(_: unknown, index: number) {
    running ??= start();
    const { scenario } = await running;
    const line = [...scenario.lines.values()][index];
    const user = scenario.users.get(line?.userGuid ?? '');
    return { ...line, extension: user?.extension, telephony: scenario.telephony };
  },
  async telephony(_: unknown, name: keyof TelephonyControl, argument?: unknown): Promise<unknown> {
    running ??= start();
    const { control } = await running;
    return control[name](argument as never);
  },
};

export async function stopTelephony(): Promise<void> {
  // If no command has run, this awaits undefined and nothing is stopped. `running` is cleared
  // before `stop`, so a command that arrives during the shutdown starts a new network.
  const telephony = await running;
  running = undefined;
  await telephony?.stop();
}
