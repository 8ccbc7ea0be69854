import { defer, delay, map, type Observable, startWith, Subject } from 'rxjs';

const STAY_MS = 3000;

type LeavingRow = { id: string; isExpired: boolean };

function expireRows(rows: readonly LeavingRow[]): { ids: readonly string[] } {
  for (const row of rows) row.isExpired = true;
  return { ids: rows.map(({ id }) => id) };
}

/**
 * Keeps a row visible for three seconds after it should have left the list, so that the user
 * notices the removal.
 */
export class LeavingRows {
  private readonly leavingRows = new Map<string, LeavingRow>();
  private readonly newLeavingRows$ = new Subject<LeavingRow>();
  private isListVisible = false;
  /**
   * Emits the ids of rows whose three-second countdown has ended, so that the list can remove them.
   * If the list was closed during a countdown, emits the row's id when the list is reopened.
   */
  readonly expiredRows$: Observable<{ ids: readonly string[] }> = defer(() => {
    this.isListVisible = false;
    return this.newLeavingRows$.pipe(
      delay(STAY_MS),
      map((row) => [row]),
      startWith([...this.leavingRows.values()]),
      map((rows) => expireRows(rows)),
    );
  });

  /**
   * Call this when the list becomes visible, after subscribing to `expiredRows$`. Until then, rows
   * are removed immediately, because the user hasn't seen them yet.
   */
  markVisible(): void {
    this.isListVisible = true;
  }

  /**
   * Returns whether to keep showing a row that no longer belongs in the list. The first call starts
   * the row's three-second countdown.
   */
  keepTemporarily(id: string): boolean {
    const leavingRow = this.leavingRows.get(id);
    if (leavingRow?.isExpired) {
      this.leavingRows.delete(id);
      return false;
    }
    if (leavingRow) return true;
    if (!this.isListVisible) return false;
    this.startCountdown(id);
    return true;
  }

  private startCountdown(id: string): void {
    const leavingRow = { id, isExpired: false };
    this.leavingRows.set(id, leavingRow);
    this.newLeavingRows$.next(leavingRow);
  }

  /** Cancels the countdown of a row that belongs in the list again. */
  forget(id: string): void {
    this.leavingRows.delete(id);
  }
}
