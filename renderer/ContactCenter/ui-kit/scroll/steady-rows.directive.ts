import { CdkVirtualScrollViewport } from '@angular/cdk/scrolling';
import { afterRenderEffect, Directive, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { findMove } from './steady-rows.model';

/** Keeps the visible rows of a scrolled list in place when rows are added or removed above them. */
@Directive({ selector: 'cdk-virtual-scroll-viewport[appSteadyRows]' })
export class SteadyRowsDirective<Row extends { id: string }> {
  readonly rows = input.required<readonly Row[]>({ alias: 'appSteadyRows' });
  /** The height of a row in px. */
  readonly itemSize = input.required<number | `${number}`>();

  constructor() {
    const viewport = inject(CdkVirtualScrollViewport);
    let latestRows: readonly Row[] = [];
    let isScrolled = false;
    viewport
      .elementScrolled()
      .pipe(takeUntilDestroyed())
      .subscribe(() => (isScrolled = viewport.measureScrollOffset() > 0));
    afterRenderEffect(() => {
      const rows = this.rows();
      const rowHeight = Number(this.itemSize());
      const previousRows = latestRows;
      latestRows = rows;
      if (!isScrolled) return; // Measuring would force a layout calculation on each change
      const scrollTop = viewport.measureScrollOffset();
      const firstIndex = Math.floor(scrollTop / rowHeight);
      const endIndex = firstIndex + viewport.getViewportSize() / rowHeight;
      const visibleRows = previousRows.slice(firstIndex, endIndex);
      const move = this.findMoveOfVisibleRows(visibleRows, firstIndex);
      if (move !== 0) viewport.scrollToOffset(scrollTop + move * rowHeight);
    });
  }

  /** Returns how many places the visible rows have moved, or 0 if all of them were removed. */
  private findMoveOfVisibleRows(visibleRows: readonly Row[], firstIndex: number): number {
    for (const [offset, { id }] of visibleRows.entries()) {
      const move = findMove(this.rows(), firstIndex + offset, (row) => row.id === id);
      if (move !== null) return move;
    }
    return 0;
  }
}
