import { defer, delay, map, type Observable, startWith, Subject } from 'rxjs';

const STAY_MS = 3000;

type LeavingRow = { id: string; isOver: boolean };

/** Lets rows that a list no longer holds stay for three seconds, so that the user sees who goes. */
export class LeavingRows {
  private readonly rows = new Map<string, LeavingRow>();
  private readonly left$ = new Subject<LeavingRow>();
  private isSeen = false;
  /** Emits the rows whose time is over. It is over for all when nobody has seen them meanwhile. */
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

  /** The user sees the list from now on, and until `gone$` is followed anew. */
  markSeen(): void {
    this.isSeen = true;
  }

  /** Returns whether a row that is still shown stays. */
  stays(id: string): boolean {
    const known = this.rows.get(id);
    if (known?.isOver) this.rows.delete(id);
    if (known) return !known.isOver;
    if (!this.isSeen) return false;
    const row = { id, isOver: false };
    this.rows.set(id, row);
    this.left$.next(row);
    return true;
  }

  /** The list holds the row again. */
  forget(id: string): void {
    this.rows.delete(id);
  }
}
