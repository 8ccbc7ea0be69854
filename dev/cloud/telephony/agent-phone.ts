import { voiceOf } from './party.ts';
import type { AudioEnd } from './sound.ts';
import { type SipHeader, type Tone } from './telephony.model.ts';

export type PhoneEvents = {
  /** Returns the status that answers the command. */
  command: (body: string) => number;
  ended: () => void;
};

/** What a call needs of an agent's telephone. */
export type AgentPhone = {
  audio: AudioEnd & { isLost: boolean; tones: Tone[] };
  events: PhoneEvents;
  /** Sends a message of call control. */
  tell: (message: object) => Promise<unknown>;
  /** Ends the call from the platform's side. */
  end: (headers?: SipHeader[]) => Promise<void>;
  /** Hangs up for the agent. */
  leave: () => Promise<void>;
};

/** Stands in for the softphone of an agent who has none running. */
export class SimulatedPhone implements AgentPhone {
  readonly audio: AgentPhone['audio'];
  events: PhoneEvents = { command: () => 480, ended: () => undefined };

  constructor(extension: string) {
    this.audio = { speak: voiceOf(extension), hear: () => undefined, isLost: false, tones: [] };
  }

  press(id: number): void {
    this.events.command(JSON.stringify({ command: { id } }));
  }

  async tell(): Promise<void> {}
  async end(): Promise<void> {}
  async leave(): Promise<void> {
    this.events.ended();
  }
}
