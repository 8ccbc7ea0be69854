import { afterRenderEffect, linkedSignal, type Signal } from '@angular/core';
import type { ResultRow } from './result-rows.model';

/** Short frames keep scrolling smooth. After an opened group, the user wants to see its rows at once. */
const cellsPerFrame = { whileScrolling: 14, afterChange: 300 };
/** When nothing has scrolled for so long, there is time for the cells out of view. */
const PAUSE_IN_MS = 200;

type RowSet = ReadonlySet<ResultRow>;
type TableView = {
  readonly rowsInView: Signal<readonly ResultRow[]>;
  readonly columnsInView: Signal<readonly unknown[]>;
  /** All columns, including those in view. */
  readonly columns: Signal<readonly unknown[]>;
};

/** Adds as many rows as have that number of cells, and leaves out those that are out of view. */
function addRows(
  rows: readonly ResultRow[],
  filled: RowSet = new Set(),
  { cells, columns }: { cells: number; columns: number },
): RowSet {
  let count = Math.ceil(cells / Math.max(1, columns));
  return new Set(rows.filter((row) => filled.has(row) || count-- > 0));
}

/**
 * Decides which rows of a table already have their cells. Rows that scroll into view are filled over
 * several frames, first with the cells that can be seen. Create it where `inject()` works.
 */
export class RowFiller {
  private readonly view: TableView;

  private readonly isScrolling = linkedSignal<readonly ResultRow[], boolean>({
    source: () => this.view.rowsInView(),
    computation: (rows, previous) => !!previous && rows[0] !== previous.source[0],
  });
  /** The rows that have at least their cells in view. */
  readonly filledRows = linkedSignal<readonly ResultRow[], RowSet>({
    source: () => this.view.rowsInView(),
    computation: (rows, previous) =>
      addRows(rows, previous?.value, {
        cells: this.isScrolling() ? 0 : cellsPerFrame.afterChange,
        columns: this.view.columnsInView().length,
      }),
  });
  /** The rows that have all their cells. */
  readonly completeRows = linkedSignal<readonly ResultRow[], RowSet>({
    source: () => this.view.rowsInView(),
    computation: (rows, previous) => new Set(rows.filter((row) => previous?.value.has(row))),
  });

  constructor(view: TableView) {
    this.view = view;
    afterRenderEffect((onCleanup) => {
      const { length } = view.rowsInView();
      if (this.filledRows().size < length) onCleanup(this.fillInNextFrame());
      else if (this.completeRows().size < length) onCleanup(this.completeAfterPause());
    });
  }

  /** Returns a function that cancels the task. */
  private fillInNextFrame(): () => void {
    const rows = this.view.rowsInView();
    const columns = this.view.columnsInView().length;
    const isScrolling = this.isScrolling();
    const cells = cellsPerFrame[isScrolling ? 'whileScrolling' : 'afterChange'];
    const fill = () =>
      this.filledRows.update((filled) => addRows(rows, filled, { cells, columns }));
    let timer: ReturnType<typeof setTimeout> | undefined;
    const fillAfterFrame = () => (timer = setTimeout(fill)); // a frame that scrolls has enough to do
    const frame = requestAnimationFrame(isScrolling ? fillAfterFrame : fill);
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }

  /** Returns a function that cancels the task. */
  private completeAfterPause(): () => void {
    const rows = this.view.rowsInView();
    const columns = this.view.columns().length - this.view.columnsInView().length;
    const cells = cellsPerFrame.whileScrolling;
    const complete = () =>
      this.completeRows.update((completed) => addRows(rows, completed, { cells, columns }));
    const timer = setTimeout(complete, PAUSE_IN_MS);
    return () => clearTimeout(timer);
  }
}
