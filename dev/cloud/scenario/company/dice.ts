/** Creates the same random numbers on every start, to make tests and screenshots reproducible. */
export class Dice {
  private state: number;

  constructor(seed: number) {
    this.state = seed;
  }

  /** Returns a number from 0 up to, but not including, 1. */
  roll(): number {
    // This is the mulberry32 algorithm.
    this.state = (this.state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(this.state ^ (this.state >>> 15), 1 | this.state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  }

  chance(probability: number): boolean {
    return this.roll() < probability;
  }

  /** Returns a random whole number from `from` to `to`, including both. */
  whole(from: number, to: number): number {
    return from + Math.floor(this.roll() * (to - from + 1));
  }

  pick<T>(list: readonly T[]): T {
    const item = list[Math.floor(this.roll() * list.length)];
    if (item === undefined) throw new Error('There is nothing to pick from');
    return item;
  }

  guid(): string {
    const word = () =>
      Math.floor(this.roll() * 2 ** 32)
        .toString(16)
        .padStart(8, '0');
    const digits = word() + word() + word() + word();
    const parts = [
      digits.slice(0, 8),
      digits.slice(8, 12),
      `4${digits.slice(12, 15)}`,
      `a${digits.slice(15, 18)}`,
      digits.slice(18, 30),
    ];
    return parts.join('-');
  }
}
