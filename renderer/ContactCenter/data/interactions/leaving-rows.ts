import { defer, delay, map, type Observable, startWith, Subject } from 'rxjs';

const STAY_MS = 3000;

type LeavingRow = { id: string; isExpired: boolean };

function expireRows(rows: readonly LeavingRow[]): { ids: readonly string[] } {
  for (const row of rows) row.isExpired = true;
  return { ids: rows.map(({ id }) => id) };
}

/** Keeps removed rows in a list for three more seconds, so that the user notices their removal. */
export class LeavingRows {
  private readonly rows = new Map<string, LeavingRow>();
  private readonly removedRows$ = new Subject<LeavingRow>();
  private isListVisible = false;
  /**
   * Emits the ids of removed rows whose three seconds are over. On subscription, the list has just
   * been opened, so immediately emits the ids of all rows that were removed earlier.
   */
  readonly expiredRows$: Observable<{ ids: readonly string[] }> = defer(() => {
    this.isListVisible = false;
    return this.removedRows$.pipe(
      delay(STAY_MS),
      map((row) => [row]),
      startWith([...this.rows.values()]),
      map((rows) => expireRows(rows)),
    );
  });

  /**
   * Call this when the list becomes visible. Rows that are removed before that don't stay. Call it
   * again after each subscription to `expiredRows$`.
   */
  markVisible(): void {
    this.isListVisible = true;
  }

  /**
   * Returns whether a removed row should stay visible for now. The three seconds start when this
   * method is called for the row for the first time.
   */
  keepTemporarily(id: string): boolean {
    const knownRow = this.rows.get(id);
    if (knownRow) {
      if (knownRow.isExpired) this.rows.delete(id);
      return !knownRow.isExpired;
    }
    if (!this.isListVisible) return false;
    const newRow = { id, isExpired: false };
    this.rows.set(id, newRow);
    this.removedRows$.next(newRow);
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
