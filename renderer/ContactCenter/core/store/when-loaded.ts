import { filter, type Observable, switchMap, take } from 'rxjs';

/** Switches to the selection once the store has loaded, or has failed to load. */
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
