import { afterRenderEffect, linkedSignal, type Signal } from '@angular/core';
import type { ResultRow } from './result-rows.model';

/**
 * The number of cells to create per frame. A small number keeps scrolling smooth, and a large one
 * shows all rows of a newly opened group immediately.
 */
const cellsPerFrame = { whileScrolling: 14, afterChange: 300 };
/** How long to wait after scrolling before creating the cells outside the visible columns. */
const PAUSE_IN_MS = 200;

type RowSet = ReadonlySet<ResultRow>;
type TableView = {
  readonly rowsInView: Signal<readonly ResultRow[]>;
  readonly columnsInView: Signal<readonly unknown[]>;
  /** All columns, including those in view. */
  readonly columns: Signal<readonly unknown[]>;
};

/**
 * Returns the rows that are already filled, and enough further rows for about `newCellCount` new
 * cells.
 */
function fillMoreRows(
  rows: readonly ResultRow[],
  filledRows: RowSet = new Set(),
  { newCellCount, cellsPerRow }: { newCellCount: number; cellsPerRow: number },
): RowSet {
  const newRowCount = Math.ceil(newCellCount / Math.max(1, cellsPerRow));
  const newRows = rows.filter((row) => !filledRows.has(row)).slice(0, newRowCount);
  return new Set([...rows.filter((row) => filledRows.has(row)), ...newRows]);
}

/**
 * Creates the cells of a table step by step. Rows that scroll into view are filled over several
 * frames, visible cells first. Create the object in an injection context.
 */
export class RowFiller {
  private readonly view: TableView;

  private readonly isScrolling = linkedSignal<readonly ResultRow[], boolean>({
    source: () => this.view.rowsInView(),
    computation: (rows, previous) => !!previous && rows[0] !== previous.source[0],
  });
  /** The rows whose visible cells have been created. */
  readonly filledRows = linkedSignal<readonly ResultRow[], RowSet>({
    source: () => this.view.rowsInView(),
    computation: (rows, previous) =>
      fillMoreRows(rows, previous?.value, {
        newCellCount: this.isScrolling() ? 0 : cellsPerFrame.afterChange,
        cellsPerRow: this.view.columnsInView().length,
      }),
  });
  /** The rows whose cells have all been created. */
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

  /** Creates the visible cells of more rows in the next frame. Returns a cancel function. */
  private fillInNextFrame(): () => void {
    const rows = this.view.rowsInView();
    const cellsPerRow = this.view.columnsInView().length;
    const isScrolling = this.isScrolling();
    const newCellCount = cellsPerFrame[isScrolling ? 'whileScrolling' : 'afterChange'];
    const fill = () =>
      this.filledRows.update((filledRows) =>
        fillMoreRows(rows, filledRows, { newCellCount, cellsPerRow }),
      );
    let timer: ReturnType<typeof setTimeout> | undefined;
    // While the user is scrolling, the cells are created after the frame, so that they don't delay
    // it.
    const fillAfterFrame = () => (timer = setTimeout(fill));
    const frame = requestAnimationFrame(isScrolling ? fillAfterFrame : fill);
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }

  /** Fills the remaining columns after a pause in scrolling. Returns a cancel function. */
  private completeAfterPause(): () => void {
    const rows = this.view.rowsInView();
    const cellsPerRow = this.view.columns().length - this.view.columnsInView().length;
    const newCellCount = cellsPerFrame.whileScrolling;
    const complete = () =>
      this.completeRows.update((completeRows) =>
        fillMoreRows(rows, completeRows, { newCellCount, cellsPerRow }),
      );
    const timer = setTimeout(complete, PAUSE_IN_MS);
    return () => clearTimeout(timer);
  }
}
