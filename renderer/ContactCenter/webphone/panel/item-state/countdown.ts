import { map, type Observable, takeWhile, timer } from 'rxjs';

/**
 * Emits the remaining time in ms every second until it reaches 0. Calculates each value from the
 * clock, because timers run late in a hidden window.
 */
export function countDown(end: Date): Observable<number> {
  const emitsZero = true;
  return timer(0, 1000).pipe(
    map(() => Math.max(0, end.getTime() - Date.now())),
    takeWhile((leftMs) => leftMs > 0, emitsZero),
  );
}
