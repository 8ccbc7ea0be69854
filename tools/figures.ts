/** One line of `npm run bench`. A value above its limit fails the run. */
export type Figure = { name: string; value: number; unit: 'ms' | 'times' | 'MB'; limit?: number };

/** A file of `bench/` exports this as its default. It may start a browser or the local cloud itself. */
export type Bench = () => Figure[] | Promise<Figure[]>;

/** The median time of one run in ms; `repeat` runs are timed together, for work too short to time alone. */
export function measure(work: (run: number) => void, { samples = 50, repeat = 1 } = {}): number {
  const times: number[] = [];
  // The first half only warms up.
  for (let run = 0; run < 2 * samples * repeat; run += repeat) {
    const start = performance.now();
    for (let step = 0; step < repeat; step += 1) work(run + step);
    times.push((performance.now() - start) / repeat);
  }
  return times.slice(samples).sort((left, right) => left - right)[Math.floor(samples / 2)] ?? NaN;
}
