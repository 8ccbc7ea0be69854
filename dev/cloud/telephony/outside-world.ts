import { FarSide } from './party.ts';
import { CallRefusedError } from './softphone-session.ts';
import { type Habit } from './telephony.model.ts';

const usualHabit: Habit = { kind: 'answers', afterMs: 1500 };

/**
 * Simulates the people on calls who don't use the application: clients, and colleagues who aren't
 * signed in.
 */
export class OutsideWorld {
  private readonly habits = new Map<string, Habit>();
  private readonly people = new Map<string, FarSide>();
  private readonly ringing = new Map<string, () => void>();

  learnHabit(number: string, habit: Habit): void {
    this.habits.set(number, habit);
  }

  habitOf(number: string): Habit {
    return this.habits.get(number) ?? usualHabit;
  }

  /** Creates a person with an outside number who is on the call immediately, without ringing. */
  enter(number: string): FarSide {
    const person = new FarSide(number);
    this.people.set(number, person);
    return person;
  }

  /** Calls a number. Resolves when the number answers. */
  async dial(number: string, signal: AbortSignal): Promise<FarSide> {
    const habit = this.habitOf(number);
    if (habit.kind === 'busy') throw new CallRefusedError(486);
    if (habit.kind === 'unreachable') throw new CallRefusedError(404);
    const {
      promise: pickedUp,
      resolve: pickUp,
      reject: stopRinging,
    } = Promise.withResolvers<void>();
    this.ringing.set(number, pickUp);
    signal.addEventListener('abort', () => stopRinging(new CallRefusedError(487)), { once: true });
    if (habit.kind === 'answers') setTimeout(pickUp, habit.afterMs);
    await pickedUp.finally(() => this.ringing.delete(number));
    return this.enter(number);
  }

  /** Answers the call to an outside number whose habit is "rings". */
  answer(number: string): void {
    this.ringing.get(number)?.();
  }

  /** Makes the person at this number hang up, even if the agent hasn't answered yet. */
  leave(number: string): void {
    const person = this.people.get(number);
    this.people.delete(number); // Nobody can hang up twice.
    person?.events.onLeave();
  }

  forget(): void {
    this.habits.clear();
    this.people.clear();
  }
}
