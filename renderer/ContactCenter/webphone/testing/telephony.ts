import type { WindowConfig } from '@bridge/window-config.model';
import { commands } from 'vitest/browser';

type Habit =
  | { kind: 'answers'; afterMs: number }
  | { kind: 'rings' }
  | { kind: 'busy' }
  | { kind: 'unreachable' };
type SipLogEntry = {
  direction: 'received' | 'sent';
  message: { method?: string; status?: number; headers: [string, string][]; body: string };
};

/** Controls the telephone network of the local cloud. */
export type Telephony = {
  placeCall(call: { userGuid: string; from: string; businessNumber: string }): Promise<string>;
  placeCampaignCall(call: {
    userGuid: string;
    campaignName: string;
    record: number;
  }): Promise<string>;
  /** A colleague without a client of their own supervises the call; null ends it. */
  attendCall(attendance: {
    guid: string;
    supervisorGuid: string;
    mode: 'Spy' | 'Whisper' | 'BargeIn' | 'Intercept' | null;
  }): Promise<void>;
  setHabit(habit: { number: string; habit: Habit }): Promise<void>;
  answer(number: string): Promise<void>;
  leave(number: string): Promise<void>;
  setRefusal(refusal: { userGuid: string; status: number | null }): Promise<void>;
  dropConnection(userGuid: string): Promise<void>;
  silenceConnection(userGuid: string): Promise<void>;
  forgetRegistration(userGuid: string): Promise<void>;
  reinvite(callGuid: string): Promise<number>;
  listen(
    callGuid: string,
  ): Promise<
    { heard: Record<string, Record<string, number>>; tones: { digit: string; ms: number }[] }[]
  >;
  sipLog(): Promise<SipLogEntry[]>;
  wrapUps(): Promise<Record<string, unknown>[]>;
};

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
    telephony(name: string, argument?: unknown): Promise<unknown>;
  }
}

export const telephony = new Proxy({} as Telephony, {
  get: (_, name: string) => (argument?: unknown) => commands.telephony(name, argument),
});

/** Resolves with the names of those whom a party has heard within the last second. */
export async function heardBy(callGuid: string, listener: string): Promise<string[]> {
  const [sound] = await telephony.listen(callGuid);
  return Object.entries(sound?.heard[listener] ?? {})
    .filter(([, level]) => level > 0.02)
    .map(([speaker]) => speaker)
    .sort();
}
