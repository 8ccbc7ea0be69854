/*
 * Lets the first of a run of equal events through and suppresses its quick repeats.
 */
import { isDeepStrictEqual } from 'node:util';
import { filter, type MonoTypeOperatorFunction } from 'rxjs';

type Options<T> = {
  value: (event: T) => unknown;
  blockedAction?: (repeated: T, first: T) => void;
};

/** Drops events that equal the last emitted event and arrive within `windowInMs` after it. */
export const filterEqualsByTime =
  <T>(windowInMs: number, { value, blockedAction }: Options<T>): MonoTypeOperatorFunction<T> =>
  (source) => {
    // Belongs to the piped observable, not to a subscription, so several subscribers share it.
    let lastEmission: { event: T; time: number } | null = null;
    return source.pipe(
      filter((event) => {
        const now = Date.now();
        // Dropped events don't extend the window: with 1000 ms and an event passed at 0, an equal
        // one at 900 is dropped, but one at 1000 passes.
        const isRepetition =
          lastEmission !== null &&
          now < lastEmission.time + windowInMs &&
          isDeepStrictEqual(value(event), value(lastEmission.event));
        if (lastEmission && isRepetition) {
          blockedAction?.(event, lastEmission.event);
          return false;
        }
        lastEmission = { event, time: now };
        return true;
      }),
    );
  };
