/*
 * Adds rows that have just left the Unanswered tab back to each emitted list until their time is
 * up. Every incoming list first updates the map of leaving rows; then `emit` merges them in and
 * schedules itself for the next expiry. Other tabs pass through unchanged and clear the map.
 */
import type { Interaction } from '@data/interactions/interaction.model';
import {
  compareInteractionsByTab,
  type InteractionsTab,
} from '@data/interactions/interactions-tab.model';
import {
  concat,
  defer,
  type MonoTypeOperatorFunction,
  type Observable,
  of,
  switchMap,
  timer,
} from 'rxjs';

const STAY_MS = 3000;
const sortBy = compareInteractionsByTab('Unanswered');

type List = { tab: InteractionsTab; interactions: readonly Interaction[] };

/**
 * Lets whoever leaves the Unanswered tab stay in place for three seconds, so that the user sees who
 * goes.
 */
export function keepLeavingRows<Value extends List>(
  find: (id: string) => Interaction | undefined,
): MonoTypeOperatorFunction<Value> {
  // `defer` gives each subscription its own previous list and leaving rows.
  return (lists$) =>
    defer(() => {
      let before: Value | undefined;
      /** By id: when the row goes. */
      const leaving = new Map<string, number>();

      const update = (list: Value): void => {
        if (list.tab === 'Unanswered' && before?.tab === 'Unanswered') {
          const present = new Set(list.interactions.map(({ id }) => id));
          for (const { id } of before.interactions) {
            if (!present.has(id) && !leaving.has(id)) leaving.set(id, Date.now() + STAY_MS);
          }
          // Whoever is back in the list must not be added a second time.
          for (const id of present) leaving.delete(id);
        } else leaving.clear();
        before = list;
      };

      const emit = (list: Value): Observable<Value> => {
        for (const [id, end] of leaving) if (end <= Date.now()) leaving.delete(id);
        if (leaving.size === 0) return of(list);
        // Rows are looked up again at each emission, so they show current data, and deleted ones
        // are left out.
        const kept = [...leaving.keys()].map(find).filter((row) => row !== undefined);
        // Waits for the earliest end only. With ends at 3000 and 4000 ms, the list is emitted
        // again at each of them.
        const wait = Math.min(...leaving.values()) - Date.now();
        return concat(
          of({ ...list, interactions: [...list.interactions, ...kept].sort(sortBy) }),
          timer(wait).pipe(switchMap(() => emit(list))),
        );
      };

      return lists$.pipe(
        switchMap((list) => {
          update(list);
          return emit(list);
        }),
      );
    });
}
