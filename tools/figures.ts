/** A row in the output of `npm run bench`. A value above its limit makes the run fail. */
export type Figure = { name: string; value: number; unit: 'ms' | 'times' | 'MB'; limit?: number };

/** The default export of each file in `bench`. It may start a browser or the local cloud. */
export type Bench = () => Figure[] | Promise<Figure[]>;

/**
 * Calls `work` many times and returns the median duration of a call in ms. If a single call is too
 * short to be timed, set `repeat` to time several calls together.
 */
export function measure(work: (run: number) => void, { samples = 50, repeat = 1 } = {}): number {
  const times: number[] = [];
  const warmUpSamples = samples; // During the warm-up, the engine optimises the code.
  for (let sample = 0; sample < warmUpSamples + samples; sample += 1) {
    const firstRun = sample * repeat;
    const start = performance.now();
    for (let step = 0; step < repeat; step += 1) work(firstRun + step);
    times.push((performance.now() - start) / repeat);
  }
  const sortedTimes = times.slice(warmUpSamples).sort((left, right) => left - right);
  return sortedTimes[Math.floor(samples / 2)] ?? NaN;
}
