import { defer, delay, map, type Observable, startWith, Subject } from 'rxjs';

const STAY_MS = 3000;

type LeavingRow = { id: string; isOver: boolean };

/** Keeps removed rows in a list for three more seconds, so that the user notices their removal. */
export class LeavingRows {
  private readonly rows = new Map<string, LeavingRow>();
  private readonly left$ = new Subject<LeavingRow>();
  private isSeen = false;
  /**
   * Emits rows whose three seconds are over. Each new subscription first emits all remaining rows,
   * because the list wasn't visible until then.
   */
  readonly gone$: Observable<{ ids: readonly string[] }> = defer(() => {
    this.isSeen = false;
    return this.left$.pipe(
      delay(STAY_MS),
      map((row) => [row]),
      startWith([...this.rows.values()]),
      map((rows) => {
        for (const row of rows) row.isOver = true;
        return { ids: rows.map(({ id }) => id) };
      }),
    );
  });

  /** Call this when the user sees the list. A new subscription to `gone$` resets this state. */
  markSeen(): void {
    this.isSeen = true;
  }

  /** Returns whether a removed row stays visible. The first call starts its three seconds. */
  shouldStay(id: string): boolean {
    const knownRow = this.rows.get(id);
    if (knownRow?.isOver) this.rows.delete(id);
    if (knownRow) return !knownRow.isOver;
    if (!this.isSeen) return false;
    const row = { id, isOver: false };
    this.rows.set(id, row);
    this.left$.next(row);
    return true;
  }

  /**
   * Call this when the row is back in the list, so that its next removal starts the three seconds
   * again.
   */
  forget(id: string): void {
    this.rows.delete(id);
  }
}
