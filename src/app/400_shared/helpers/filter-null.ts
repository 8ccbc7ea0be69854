import { filter, map, type OperatorFunction } from 'rxjs';

/** Drops absent values. A present value that reads as false is a mistake of the source and fails. */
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
