import {
  concat,
  debounce,
  defer,
  delay,
  filter,
  interval,
  map,
  mergeMap,
  type MonoTypeOperatorFunction,
  Observable,
  type ObservableInput,
  of,
  type OperatorFunction,
  pairwise,
  skip,
  startWith,
  switchMap,
  tap,
  throttleTime,
  timer,
  withLatestFrom,
} from 'rxjs';
import { randomGuid } from './guid-utils.model';
import { identity, isDefined } from './value-utils.model';

/** Throws an error at the first value that doesn't match the predicate. */
export const assertValue = <T>(
  predicate: (value: T) => boolean,
  message = 'Check has not passed',
): MonoTypeOperatorFunction<T> =>
  tap((value) => {
    if (!predicate(value)) throw new Error(message);
  });

export const filterTruthy = <T>() => filter<T>(Boolean);

export const filterFalsy = <T>() => filter<T>((value) => !value);

export const filterDefined = <T>() => filter<T, NonNullable<T>>(isDefined);

/** Emits values only while the flag is true. Drops all values until `flag$` has emitted. */
export const filterByFlag = <T>(
  flag$: Observable<unknown>,
  { inversed = false } = {},
): MonoTypeOperatorFunction<T> => {
  return (source) =>
    source.pipe(
      withLatestFrom(flag$),
      filter(([, flag]) => Boolean(flag) !== inversed),
      map(([value]) => value),
    );
};

export const mapDefined = <T, R>(
  project: (value: NonNullable<T>) => R,
): OperatorFunction<T, R | null> => map((value) => (isDefined(value) ? project(value) : null));

export const switchMapDefined = <T, R>(
  project: (value: NonNullable<T>) => ObservableInput<R>,
): OperatorFunction<T, R | null> =>
  switchMap((value): ObservableInput<R | null> => (isDefined(value) ? project(value) : of(null)));

export const defaultIfNull = <T, R>(
  replacement: () => ObservableInput<R>,
): OperatorFunction<T, NonNullable<T> | R> =>
  switchMap((value): ObservableInput<NonNullable<T> | R> =>
    isDefined(value) ? of(value) : replacement(),
  );

export const skipFirst = <T>() => skip<T>(1);

export const anyTrue = () => map((values: readonly unknown[]) => values.some(Boolean));

/**
 * Emits the first value immediately and debounces all later ones, for example while the user types.
 * For a stream without pauses, use `throttleToLatest`, because a debounce would never emit.
 */
export const debounceAfterFirst = <T>(delayMs: number): MonoTypeOperatorFunction<T> => {
  return (source) =>
    source.pipe(
      map((value, index) => ({ value, index })),
      debounce(({ index }) => (index ? timer(delayMs) : of(0))),
      map(({ value }) => value),
    );
};

/**
 * Delays the first defined value if the stream has started with null or undefined. If another value
 * arrives during the delay, only the newer value is emitted.
 */
export const delayFirstDefined = <T>(delayMs: number): MonoTypeOperatorFunction<T> => {
  return (source) =>
    defer(() => {
      let hasDefinedValue = false;
      return source.pipe(
        switchMap((value, index) => {
          const isFirstDefinedValue = !hasDefinedValue && isDefined(value);
          if (isFirstDefinedValue) hasDefinedValue = true;
          const isDelayed = isFirstDefinedValue && index > 0;
          return isDelayed ? of(value).pipe(delay(delayMs)) : of(value);
        }),
      );
    });
};

/** Emits the first value immediately, and then only the latest value of each period. */
export const throttleToLatest = <T>(periodMs: number) =>
  throttleTime<T>(periodMs, undefined, { leading: true, trailing: true });

export const pairwiseWithStart =
  <T, S>(start: S): OperatorFunction<T, [previous: T | S, current: T]> =>
  (source) =>
    source.pipe(
      startWith(start),
      pairwise(),
      map(([previous, current]) => [previous, current as T]),
    );

/** If `allowed` is true, `repeatMapAfter` emits a second time. `map` converts both emissions. */
type RepeatMapper<T, R> = { allowed: boolean; map: (value: T, isFirst: boolean) => R };

/**
 * Emits each value immediately. If `createMapper` returns `allowed: true` for the value, also emits
 * the stream's latest value after the delay.
 */
export function repeatMapAfter<T, R>(
  createMapper: (id: string, value: T) => RepeatMapper<T, R>,
  delayMs: number,
): OperatorFunction<T, R>;
export function repeatMapAfter<T>(
  createMapper: (id: string, value: T) => Omit<RepeatMapper<T, T>, 'map'>,
  delayMs: number,
): MonoTypeOperatorFunction<T>;
export function repeatMapAfter<T>(
  createMapper: (id: string, value: T) => Partial<RepeatMapper<T, unknown>>,
  delayMs: number,
): OperatorFunction<T, unknown> {
  return (source) =>
    defer(() => {
      let latestValue: T;
      const emitOnceOrTwice = (value: T): Observable<unknown> => {
        latestValue = value;
        const mapperId = `repeat-map-id-${randomGuid()}`;
        const { allowed: isRepeated, map: project = identity } = createMapper(mapperId, value);
        const isFirst = true;
        const firstEmission$ = of(project(value, isFirst));
        const repeatLatestValue = () => project(latestValue, !isFirst);
        const repetition$ = timer(delayMs).pipe(map(repeatLatestValue));
        return isRepeated ? concat(firstEmission$, repetition$) : firstEmission$;
      };
      return source.pipe(mergeMap(emitOnceOrTwice));
    });
}

type Size = { height: number; width: number };

/** Emits the size of the element's content box, initially and after each change. */
export const observeResize = (element: Element): Observable<Size> =>
  new Observable((subscriber) => {
    const observer = new ResizeObserver(([entry]) => {
      if (!entry) return;
      const { height, width } = entry.contentRect;
      subscriber.next({ height, width });
    });
    observer.observe(element);
    return () => observer.disconnect();
  });

/** Emits 0 immediately, and then 1, 2, 3 and so on. */
export const intervalCounter = (periodMs: number): Observable<number> =>
  interval(periodMs).pipe(
    map((index) => index + 1),
    startWith(0),
  );
