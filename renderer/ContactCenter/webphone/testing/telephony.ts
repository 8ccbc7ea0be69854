import type { WindowConfig } from '@bridge/window-config.model';
import { commands } from 'vitest/browser';
import type { Remote } from '../../../../dev/cloud/control/operations.model';
import type { TelephonyControl } from '../../../../dev/cloud/telephony/telephony.model';

/** A user of the local cloud. */
export type CloudSession = {
  config: WindowConfig;
  webToken: string;
  userGuid: string;
  extension: string;
  line: { sipUser: string; sipPassword: string };
  telephony: { id: string; nodeId: string; proxies: string[] };
};

declare module 'vitest/browser' {
  interface BrowserCommands {
    cloudSession(index: number): Promise<CloudSession>;
    telephony(name: keyof TelephonyControl, argument?: unknown): Promise<unknown>;
  }
}

/** Controls the telephone network of the local cloud. */
export const telephony = new Proxy({} as Remote<TelephonyControl>, {
  get: (_, name: keyof TelephonyControl) => (argument?: unknown) =>
    commands.telephony(name, argument),
});

/** Resolves with the names of the speakers that the listener has heard within the last second. */
export async function heardBy(callGuid: string, listener: string): Promise<string[]> {
  const [sound] = await telephony.listen(callGuid);
  return Object.entries(sound?.heard[listener] ?? {})
    .filter(([, level]) => level > 0.02)
    .map(([speaker]) => speaker)
    .sort();
}
