import { defer, delay, map, type Observable, startWith, Subject } from 'rxjs';

const STAY_MS = 3000;

type LeavingRow = { id: string; isExpired: boolean };

function expireRows(rows: readonly LeavingRow[]): { ids: readonly string[] } {
  for (const row of rows) row.isExpired = true;
  return { ids: rows.map(({ id }) => id) };
}

/**
 * Keeps a row visible for three more seconds after it no longer belongs in the list, so that the
 * user notices its removal.
 */
export class LeavingRows {
  private readonly rows = new Map<string, LeavingRow>();
  private readonly leavingRows$ = new Subject<LeavingRow>();
  private isListVisible = false;
  /**
   * Emits the ids of rows whose three seconds are over. A new subscriber first receives the rows
   * that were leaving when the list was closed, so that they don't appear again.
   */
  readonly expiredRows$: Observable<{ ids: readonly string[] }> = defer(() => {
    this.isListVisible = false;
    return this.leavingRows$.pipe(
      delay(STAY_MS),
      map((row) => [row]),
      startWith([...this.rows.values()]),
      map((rows) => expireRows(rows)),
    );
  });

  /**
   * Call this when the list has become visible after a subscription to `expiredRows$`. Rows that
   * leave the list earlier disappear immediately, because the user hasn't seen them.
   */
  markVisible(): void {
    this.isListVisible = true;
  }

  /**
   * Returns whether the row should stay visible although it no longer belongs in the list. The
   * first call starts the three seconds.
   */
  keepTemporarily(id: string): boolean {
    const leavingRow = this.rows.get(id);
    if (leavingRow?.isExpired) {
      this.rows.delete(id);
      return false;
    }
    if (leavingRow) return true;
    if (!this.isListVisible) return false;
    this.startCountdown(id);
    return true;
  }

  private startCountdown(id: string): void {
    const leavingRow = { id, isExpired: false };
    this.rows.set(id, leavingRow);
    this.leavingRows$.next(leavingRow);
  }

  /**
   * Call this when the row belongs in the list again, so that its next removal starts a new
   * countdown.
   */
  forget(id: string): void {
    this.rows.delete(id);
  }
}
