import { distinctUntilChanged, map, merge, of, type Observable } from 'rxjs';

/** Emits the current value, and the new value after each change that affects it. */
export function readOnChange<Value>(
  changes$: Observable<void>,
  read: () => Value,
  isSame: (left: Value, right: Value) => boolean = Object.is,
): Observable<Value> {
  // Subscribes to the changes first, because the first call of `read` may cause a change.
  return merge(changes$, of(undefined)).pipe(map(read), distinctUntilChanged(isSame));
}

/** Returns whether two lists have the same items, even if they are different arrays. */
export function isSameList<Item>(left: readonly Item[], right: readonly Item[]): boolean {
  if (left === right) return true;
  if (left.length !== right.length) return false;
  return left.every((item, position) => item === right[position]);
}
