/*
 * Draws a ring that fits its container. The measured host size gives the diameter, and the shapes
 * are computed again when the data, the diameter or the sort order changes. Colours are computed
 * apart from this, because they do not depend on the size.
 */
import { booleanAttribute, Component, computed, effect, input } from '@angular/core';
import { type ChartMeta, colorSeries, type PieChartData } from './chart-data.model';
import { hostSize } from './element-size';
import { createRing, minRingHeight } from './ring.model';

/**
 * Shared by all instances, so that each gets its own `clipId`. Ids in SVG references apply to the
 * whole document.
 */
let nextId = 0;

@Component({
  selector: 'app-pie-chart',
  templateUrl: './pie-chart.component.html',
  styleUrl: './pie-chart.component.scss',
})
export class PieChartComponent {
  readonly chart = input.required<PieChartData>();
  readonly meta = input<ChartMeta>();
  readonly loading = input(false, { transform: booleanAttribute });

  private readonly size = hostSize();
  /** The diameter of the largest circle that fits into the component. */
  private readonly diameter = computed(() => {
    const size = this.size();
    return size && Math.floor(Math.min(size.width, size.height));
  });
  /**
   * Before the first measurement the diameter counts as 0, for which `createRing` returns null.
   */
  protected readonly ring = computed(() =>
    createRing(this.chart(), this.diameter() ?? 0, this.meta()?.sortBy),
  );
  protected readonly colors = computed(() => colorSeries(this.chart().keys(), this.meta()?.theme));
  protected readonly clipId = `chart-ring-${nextId++}`;

  constructor() {
    effect(() => {
      const diameter = this.diameter();
      // An unmeasured or zero size gives no warning; 80 does, and 95 does not.
      if (diameter && diameter < minRingHeight) {
        console.warn(
          `cannot draw a piechart : container's height is less then minimum value ${minRingHeight}px`,
        );
      }
    });
  }
}
