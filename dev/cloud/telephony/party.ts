import { type AudioEnd, type Frame, voice } from './sound.ts';

/**
 * Someone on an agent's call, other than the agent. When two agents' calls are connected, each call
 * treats the other one as a single party.
 */
export type Party = AudioEnd & {
  /**
   * Usually contains one number. For another agent's call, contains the numbers of everyone on it.
   */
  numbers: string[];
  /** Tells the party the numbers of everyone else on the call. */
  setOtherNumbers(numbers: string[]): void;
  /** Ends the call for this party. */
  dismiss(): void;
  events: { onLeave: () => void; onNumbersChanged: () => void };
};

/** Event handlers that do nothing, for parties that aren't on a call. */
export const noEvents = { onLeave: () => undefined, onNumbersChanged: () => undefined };

// The number's last digit determines the pitch, so that tests can recognise the speaker.
export const voiceOf = (number: string): (() => Frame) =>
  voice(600 + 100 * Number(number.at(-1) ?? 0));

/** A simulated person outside the company, such as a client. */
export class FarSide implements Party {
  readonly numbers: string[];
  events: Party['events'] = noEvents;
  readonly readFrame: () => Frame | null;

  constructor(number: string) {
    this.numbers = [number];
    this.readFrame = voiceOf(number);
  }
  sendFrame(): void {}
  setOtherNumbers(): void {}
  dismiss(): void {}
}

/** The party for test calls. Plays back what the agent says. */
export class Echo implements Party {
  readonly numbers = ['echo'];
  events: Party['events'] = noEvents;
  private frame: Frame | null = null;

  readFrame(): Frame | null {
    return this.frame;
  }
  sendFrame(frame: Frame | null): void {
    this.frame = frame;
  }
  setOtherNumbers(): void {}
  dismiss(): void {}
}

/** Represents another agent's call as a single party, and exchanges sound with that call. */
class Link implements Party {
  numbers: string[];
  events: Party['events'] = noEvents;
  private opposite: Link | null = null;
  private frame: Frame | null = null;

  constructor(numbers: string[]) {
    this.numbers = numbers;
  }

  join(opposite: Link): void {
    this.opposite = opposite;
    opposite.opposite = this;
  }
  readFrame(): Frame | null {
    const { frame } = this;
    this.frame = null;
    return frame;
  }
  sendFrame(frame: Frame | null): void {
    if (this.opposite) this.opposite.frame = frame;
  }
  setOtherNumbers(numbers: string[]): void {
    if (!this.opposite) return;
    this.opposite.numbers = numbers;
    this.opposite.events.onNumbersChanged();
  }
  dismiss(): void {
    this.opposite?.events.onLeave();
  }
}

/**
 * Connects two agents' calls. Each returned party represents one of the calls, and must be added to
 * the other call.
 */
export function linkParties(firstNumbers: string[], secondNumbers: string[]): [Party, Party] {
  const ends: [Link, Link] = [new Link(firstNumbers), new Link(secondNumbers)];
  ends[0].join(ends[1]);
  return ends;
}
