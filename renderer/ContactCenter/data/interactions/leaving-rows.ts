import { defer, delay, map, type Observable, startWith, Subject } from 'rxjs';

const STAY_MS = 3000;

type LeavingRow = { id: string; isOver: boolean };

/** Keeps removed rows in a list for three more seconds, so that the user notices their removal. */
export class LeavingRows {
  private readonly rows = new Map<string, LeavingRow>();
  private readonly left$ = new Subject<LeavingRow>();
  private isSeen = false;
  /**
   * Emits the ids of removed rows whose three seconds are over. On subscription, the list has just
   * been opened, so immediately emits the ids of all rows that were removed earlier.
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

  /**
   * Call this when the list becomes visible. Rows that are removed before that don't stay. Call it
   * again after each subscription to `gone$`.
   */
  markSeen(): void {
    this.isSeen = true;
  }

  /**
   * Returns whether a removed row should stay visible for now. The three seconds start when this
   * method is called for the row for the first time.
   */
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
