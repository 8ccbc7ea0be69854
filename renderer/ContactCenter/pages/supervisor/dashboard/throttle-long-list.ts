import { throttleToLatest } from '@core/utils/stream-operators.model';
import { distinctUntilChanged, map, type Observable, shareReplay, switchMap } from 'rxjs';

const LONG_LIST = 20;

/**
 * Emits short lists immediately. Emits long lists at most once per period, because nobody can read
 * a long list that changes all the time.
 */
export const throttleLongList =
  <Item>(periodMs: number) =>
  (source$: Observable<readonly Item[]>): Observable<readonly Item[]> => {
    const list$ = source$.pipe(shareReplay({ bufferSize: 1, refCount: true }));
    return list$.pipe(
      map(({ length }) => length >= LONG_LIST),
      distinctUntilChanged(),
      switchMap((isLong) => (isLong ? list$.pipe(throttleToLatest(periodMs)) : list$)),
    );
  };
