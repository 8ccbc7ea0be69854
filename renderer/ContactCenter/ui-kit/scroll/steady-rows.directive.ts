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
      const [rows, height] = [this.rows(), Number(this.itemSize())];
      const previousRows = latestRows;
      latestRows = rows;
      if (!isScrolled) return; // Measuring would cost a layout calculation for each change
      const top = viewport.measureScrollOffset();
      const firstIndex = Math.floor(top / height);
      const visibleRows = previousRows.slice(
        firstIndex,
        firstIndex + viewport.getViewportSize() / height,
      );
      for (const [offset, { id }] of visibleRows.entries()) {
        const move = findMove(rows, firstIndex + offset, (row) => row.id === id);
        if (move === null) continue;
        if (move !== 0) viewport.scrollToOffset(top + move * height);
        return;
      }
    });
  }
}
