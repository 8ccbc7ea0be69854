import { type AudioEnd, type Frame, voice } from './sound.ts';

/** The other party of an agent's call. */
export type Party = AudioEnd & {
  /** Several numbers when the party is a call of its own. */
  numbers: string[];
  /** Sets whom the party talks with from now on. */
  introduce(numbers: string[]): void;
  /** The platform ends their call. */
  dismiss(): void;
  /** Called when the party hangs up, and when its numbers change. */
  events: { left: () => void; changed: () => void };
};

const silent = { left: () => undefined, changed: () => undefined };

// Each last digit has a pitch of its own, which identifies the speaker.
export const voiceOf = (number: string): (() => Frame) =>
  voice(600 + 100 * Number(number.at(-1) ?? 0));

/** A simulated party outside the company. */
export class FarSide implements Party {
  readonly numbers: string[];
  events: Party['events'] = silent;
  readonly speak: () => Frame | null;

  constructor(number: string) {
    this.numbers = [number];
    this.speak = voiceOf(number);
  }
  hear(): void {}
  introduce(): void {}
  dismiss(): void {}
}

/** Plays the caller's own sound back. */
export class Echo implements Party {
  readonly numbers = ['echo'];
  events: Party['events'] = silent;
  private frame: Frame | null = null;

  speak(): Frame | null {
    return this.frame;
  }
  hear(frame: Frame | null): void {
    this.frame = frame;
  }
  introduce(): void {}
  dismiss(): void {}
}

/** An agent as the party of another agent's call: what goes in here comes out at the other end. */
class Link implements Party {
  numbers: string[];
  events: Party['events'] = silent;
  private opposite: Link | null = null;
  private frame: Frame | null = null;

  constructor(numbers: string[]) {
    this.numbers = numbers;
  }

  join(opposite: Link): void {
    this.opposite = opposite;
    opposite.opposite = this;
  }
  speak(): Frame | null {
    const { frame } = this;
    this.frame = null;
    return frame;
  }
  hear(frame: Frame | null): void {
    if (this.opposite) this.opposite.frame = frame;
  }
  introduce(numbers: string[]): void {
    if (!this.opposite) return;
    this.opposite.numbers = numbers;
    this.opposite.events.changed();
  }
  dismiss(): void {
    this.opposite?.events.left();
  }
}

/** Each end stands for one side in the call of the other. */
export function linkParties(first: string[], second: string[]): [Party, Party] {
  const ends: [Link, Link] = [new Link(first), new Link(second)];
  ends[0].join(ends[1]);
  return ends;
}
