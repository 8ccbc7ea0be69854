import { map, type Observable, takeWhile, timer } from 'rxjs';

/**
 * The ms that are left, each second until they are used up. They are worked out from the clock each
 * time, for a hidden window ticks late.
 */
export const countDown = (end: Date): Observable<number> =>
  timer(0, 1000).pipe(
    map(() => Math.max(0, end.getTime() - Date.now())),
    takeWhile((leftMs) => leftMs > 0, true),
  );
