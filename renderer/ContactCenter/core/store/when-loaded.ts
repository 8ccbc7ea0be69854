import { filter, type Observable, switchMap, take } from 'rxjs';

/** Delays the selection while the query is loading. Emits it even if the load has failed. */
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
