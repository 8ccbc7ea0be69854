import { filter, map, type OperatorFunction } from 'rxjs';

/** Drops null and undefined. Throws on other falsy values, which the source must never emit. */
export const filterNull =
  <T>(): OperatorFunction<T, NonNullable<T>> =>
  (source) =>
    source.pipe(
      filter((value) => value != null),
      map((value) => {
        if (!value) throw new Error('filtration failed');
        return value;
      }),
    );
