import { filter, type Observable, switchMap, take } from 'rxjs';

/** Delays the selection until the first load has finished, successfully or not. */
export function whenLoaded<Value>(
  query: { selectLoading(): Observable<boolean> },
  selection$: Observable<Value>,
): Observable<Value> {
  return query.selectLoading().pipe(
    filter((loading) => !loading),
    take(1),
    switchMap(() => selection$),
  );
}
