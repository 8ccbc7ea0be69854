/*
 * Checks stream operators with a fake clock that starts at 0, so expected values can carry exact
 * times in milliseconds. `record` must subscribe before `play` feeds the source, because a plain
 * subject doesn't replay values. Running the remaining timers then brings out what is still
 * delayed.
 */
import { BehaviorSubject, of, Subject } from 'rxjs';
import type { Observable } from 'rxjs';
import {
  assertValue,
  debounceAfterFirst,
  defaultIfNull,
  delayFirstDefined,
  filterByFlag,
  intervalCounter,
  pairwiseWithStart,
  repeatMapAfter,
  switchMapDefined,
  throttleToLatest,
} from './stream-operators.model';

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

/** Records the values of a stream with their times. */
function record(stream$: Observable<unknown>): [number, unknown][] {
  const values: [number, unknown][] = [];
  const add = (value: unknown) => values.push([Date.now(), value]);
  // An error is recorded as its message, so failing streams can be compared like others.
  stream$.subscribe({ next: add, error: (error: Error) => add(error.message) });
  return values;
}

function play<T>(source$: Subject<T>, values: [number, T][]): void {
  for (const [time, value] of values) {
    // Times are absolute and must not decrease. Timers that are due fire before the next value is
    // sent.
    vi.advanceTimersByTime(time - Date.now());
    source$.next(value);
  }
}

it('debounces all values after the first one', () => {
  const source$ = new Subject<string>();
  const values = record(source$.pipe(debounceAfterFirst(300)));
  play(source$, [[0, 'a'], [100, 'b'], [200, 'c']]); // prettier-ignore
  vi.runAllTimers();
  // "c" restarts the wait at 200, so it comes at 500 and "b" is lost.
  expect(values).toEqual([
    [0, 'a'],
    [500, 'c'],
  ]);
});

// The initial null comes at 0. The value from 100 waits until 120, unless another arrives first:
// the one at 110 ends the wait, and nothing comes at 120.
it.each([
  { times: [100, 200, 300], emitted: [0, 120, 200, 300] },
  { times: [100, 110, 300], emitted: [0, 110, 300] },
])('delays the first defined value, unless a newer one arrives: $times', ({ times, emitted }) => {
  const source$ = new BehaviorSubject<number | null>(null);
  const values = record(source$.pipe(delayFirstDefined(20)));
  play(
    source$,
    times.map((time) => [time, time]),
  );
  vi.runAllTimers();
  expect(values.map(([time]) => time)).toEqual(emitted);
});

it("doesn't delay a value that exists from the start", () => {
  expect(record(of('a').pipe(delayFirstDefined(20)))).toEqual([[0, 'a']]);
});

it('emits regularly while the source never pauses, and ends with the last value', () => {
  const source$ = new Subject<number>();
  const values = record(source$.pipe(throttleToLatest(5000)));
  play(
    source$,
    Array.from({ length: 12 }, (_, index) => [index * 1000, index]),
  );
  vi.runAllTimers();
  // The timer at 5000 fires before the value 5 is sent, so 4 is the latest. The last value, 11, is
  // sent at 11000 and waits for the period to end at 15000.
  expect(values).toEqual([
    [0, 0],
    [5000, 4],
    [10000, 9],
    [15000, 11],
  ]);
});

describe('repeatMapAfter', () => {
  const run = (allowed: boolean) => {
    const source$ = new Subject<string>();
    const map = (value: string, isFirst: boolean) => value + (isFirst ? '' : ' again');
    const values = record(source$.pipe(repeatMapAfter(() => ({ allowed, map }), 3000)));
    play(source$, [[0, 'a'], [1000, 'b']]); // prettier-ignore
    source$.complete();
    vi.runAllTimers();
    return values;
  };

  it('repeats the latest value after the delay, even if the source has completed', () => {
    // Each value starts its own wait, but the repetition uses the latest value. The wait that "a"
    // started at 0 therefore gives "b again" at 3000.
    expect(run(true)).toEqual([
      [0, 'a'],
      [1000, 'b'],
      [3000, 'b again'],
      [4000, 'b again'],
    ]);
  });

  it('maps each value only once if repetition is not allowed', () => {
    expect(run(false)).toEqual([
      [0, 'a'],
      [1000, 'b'],
    ]);
  });
});

it('drops values while the flag is unknown or false', () => {
  const source$ = new Subject<number>();
  const flag$ = new Subject<boolean>();
  const values = record(source$.pipe(filterByFlag(flag$)));
  const opposite = record(source$.pipe(filterByFlag(flag$, { inversed: true })));
  // The flag has no value yet, so even the inversed stream drops this one.
  source$.next(1);
  flag$.next(true);
  source$.next(2);
  flag$.next(false);
  source$.next(3);
  expect(values).toEqual([[0, 2]]);
  expect(opposite).toEqual([[0, 3]]);
});

// The zeros show that only null counts as missing, not every falsy value.
it.each<[string, Observable<unknown>, unknown[]]>([
  [
    'fails at the first value that does not pass',
    of(1, 2, 3, 4).pipe(assertValue((value) => value < 3)),
    [1, 2, 'Check has not passed'],
  ],
  // prettier-ignore
  ['pairs the first value with the start value', of(1, 2).pipe(pairwiseWithStart(null)), [[null, 1], [1, 2]]],
  [
    'replaces only missing values',
    of(0, null).pipe(defaultIfNull(() => of('a', 'b'))),
    [0, 'a', 'b'],
  ],
  [
    'does not load for a missing value',
    of(null, 0).pipe(switchMapDefined((value) => of(value + 1))),
    [null, 1],
  ],
])('%s', (_, stream$, expected) =>
  expect(record(stream$).map(([, value]) => value)).toEqual(expected),
);

it('counts periods from 0, and stops when the subscription ends', () => {
  const counts: number[] = [];
  const subscription = intervalCounter(1000).subscribe((count) => counts.push(count));
  expect(counts).toEqual([0]);
  vi.advanceTimersByTime(2000);
  subscription.unsubscribe();
  expect(counts).toEqual([0, 1, 2]);
  // A timer left behind would keep running after the subscriber has gone.
  expect(vi.getTimerCount()).toBe(0);
});
