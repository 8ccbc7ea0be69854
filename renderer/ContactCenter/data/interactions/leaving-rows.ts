import { delay, map, type Observable, Subject } from 'rxjs';

const STAY_MS = 3000;

/** Lets rows that a list no longer holds stay for three seconds, so that the user sees who goes. */
export class LeavingRows {
  private readonly rows = new Map<string, { isOver: boolean }>();
  private readonly left$ = new Subject<{ id: string; isOver: boolean }>();
  /** Emits each row whose time is over. */
  readonly gone$: Observable<{ ids: readonly string[] }> = this.left$.pipe(
    delay(STAY_MS),
    map((row) => {
      row.isOver = true;
      return { ids: [row.id] };
    }),
  );

  /** Returns whether a row that is still shown stays. */
  stays(id: string): boolean {
    const known = this.rows.get(id);
    if (known?.isOver) this.rows.delete(id);
    if (known) return !known.isOver;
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
