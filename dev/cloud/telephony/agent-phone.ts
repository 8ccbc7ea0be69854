import { voiceOf } from './party.ts';
import type { AudioEnd } from './sound.ts';
import { type SipHeader, type Tone } from './telephony.model.ts';

export type PhoneEvents = {
  /** Carries out a command from the softphone. Returns the SIP status for the response. */
  command: (body: string) => number;
  ended: () => void;
};

/** An agent's phone: either a real softphone or a simulated one. */
export type AgentPhone = {
  audio: AudioEnd & { isLost: boolean; tones: Tone[] };
  events: PhoneEvents;
  /** Sends a message about the state of the call. */
  sendMessage: (message: object) => Promise<unknown>;
  /** Ends the call from the platform's side. */
  end: (headers?: SipHeader[]) => Promise<void>;
  /** Ends the call as if the agent had hung up. */
  leave: () => Promise<void>;
};

/** Simulates the softphone of an agent whose application isn't running. */
export class SimulatedPhone implements AgentPhone {
  readonly audio: AgentPhone['audio'];
  events: PhoneEvents = { command: () => 480, ended: () => undefined };

  constructor(extension: string) {
    this.audio = {
      readFrame: voiceOf(extension),
      sendFrame: () => undefined,
      isLost: false,
      tones: [],
    };
  }

  press(id: number): void {
    this.events.command(JSON.stringify({ command: { id } }));
  }

  async sendMessage(): Promise<void> {}
  async end(): Promise<void> {}
  async leave(): Promise<void> {
    this.events.ended();
  }
}
