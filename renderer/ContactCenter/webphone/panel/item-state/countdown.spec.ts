/*
 * Checks on a fake clock that each tick reads the time anew.
 */
import { countDown } from './countdown';

beforeEach(() => vi.useFakeTimers({ now: new Date('2026-03-02T10:00:00Z') }));
afterEach(() => vi.useRealTimers());

it('counts down to 0, and is still right after the window was hidden', () => {
  const emitted: (number | 'end')[] = [];
  countDown(new Date(Date.now() + 29_700)).subscribe({
    next: (leftMs) => emitted.push(leftMs),
    complete: () => emitted.push('end'),
  });
  vi.advanceTimersByTime(1000);
  // Moves the clock without firing timers. The next tick is at 29,000 ms, so 700 ms are left.
  vi.setSystemTime(Date.now() + 27_000);
  vi.advanceTimersByTime(5000);
  expect(emitted).toEqual([29_700, 28_700, 700, 0, 'end']);
});
