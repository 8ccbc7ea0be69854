import { CdkVirtualScrollViewport } from '@angular/cdk/scrolling';
import { afterRenderEffect, Directive, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { findMove } from './steady-rows.model';

/** In a scrolled list, lets the rows in view stay under the pointer when others come above them. */
@Directive({ selector: 'cdk-virtual-scroll-viewport[appSteadyRows]' })
export class SteadyRowsDirective<Row extends { id: string }> {
  readonly rows = input.required<readonly Row[]>({ alias: 'appSteadyRows' });
  /** In px. */
  readonly itemSize = input.required<number | `${number}`>();

  constructor() {
    const viewport = inject(CdkVirtualScrollViewport);
    let former: readonly Row[] = [];
    let isScrolled = false;
    viewport
      .elementScrolled()
      .pipe(takeUntilDestroyed())
      .subscribe(() => (isScrolled = viewport.measureScrollOffset() > 0));
    afterRenderEffect(() => {
      const [rows, height] = [this.rows(), Number(this.itemSize())];
      const before = former;
      former = rows;
      if (!isScrolled) return; // to measure here costs a layout for each change
      const top = viewport.measureScrollOffset();
      const firstIndex = Math.floor(top / height);
      const inView = before.slice(firstIndex, firstIndex + viewport.getViewportSize() / height);
      for (const [place, { id }] of inView.entries()) {
        const move = findMove(rows, firstIndex + place, (row) => row.id === id);
        if (move === null) continue;
        if (move !== 0) viewport.scrollToOffset(top + move * height);
        return;
      }
    });
  }
}
