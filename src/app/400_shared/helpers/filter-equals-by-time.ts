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
    let lastEmitted: { event: T; at: number } | null = null;
    return source.pipe(
      filter((event) => {
        const at = Date.now();
        if (
          lastEmitted &&
          at < lastEmitted.at + windowInMs &&
          isDeepStrictEqual(value(event), value(lastEmitted.event))
        ) {
          blockedAction?.(event, lastEmitted.event);
          return false;
        }
        lastEmitted = { event, at };
        return true;
      }),
    );
  };
