import { distinctUntilChanged, map, merge, of, type Observable } from 'rxjs';

/** Reads now and after each change, and passes on what differs from the last reading. */
export function follow<Value>(
  changes$: Observable<void>,
  read: () => Value,
  isSame: (left: Value, right: Value) => boolean = Object.is,
): Observable<Value> {
  // The changes are listened to first: the first reading may itself lead to a change.
  return merge(changes$, of(undefined)).pipe(map(read), distinctUntilChanged(isSame));
}

/** Tells a list that was merely built again from one that changed. */
export function isSameList<Item>(left: readonly Item[], right: readonly Item[]): boolean {
  return (
    left === right ||
    (left.length === right.length && left.every((item, position) => item === right[position]))
  );
}
