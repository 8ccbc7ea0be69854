import { Component, computed, input } from '@angular/core';
import { curveLinear, curveMonotoneX, line } from 'd3-shape';
import { ThemeColor } from '@ui-kit/theme/theme-constants.model';
import type { ChartColors, ChartIndicator, ChartMeta, StackedChartData } from './chart-data.model';
import { hostSize } from './element-size';
import { type BarSegment, borderWidth, stackBars } from './stacked-bars.model';

/**
 * The key of the highlighted bar (`entity`) or series (`property`). The rest of the chart is faded.
 */
export type ChartFocus = { entity?: string | null; property?: string | null };

/** Draws the bars of one chart without axes. Each bar gets an equal part of the width or height. */
@Component({
  selector: 'app-stacked-chart',
  templateUrl: './stacked-chart.component.html',
  styleUrl: './stacked-chart.component.scss',
})
export class StackedChartComponent {
  readonly chart = input.required<StackedChartData>();
  readonly colors = input.required<ReadonlyMap<string, ChartColors>>();
  readonly direction = input.required<'up' | 'right'>();
  /**
   * The value at the end of the axis. If undefined, every bar has full length and shows
   * percentages.
   */
  readonly maxValue = input<number>();
  readonly meta = input<ChartMeta>();
  readonly indicators = input<readonly ChartIndicator[]>([]);
  readonly focus = input<ChartFocus>({});

  private readonly size = hostSize();
  private readonly frame = computed(() => {
    const { width, height } = this.size() ?? { width: 0, height: 0 };
    const isVertical = this.direction() === 'up';
    const spacePerBar = (isVertical ? width : height) / (this.chart().size || 1);
    const maxThickness = this.meta()?.entity?.size ?? Infinity;
    return {
      isVertical,
      axisLength: isVertical ? height : width,
      spacePerBar,
      barThickness: Math.min(maxThickness, Math.max(0, spacePerBar - 16)),
    };
  });

  protected readonly series = computed(() =>
    stackBars(this.chart(), {
      direction: this.direction(),
      length: this.frame().axisLength,
      maxValue: this.maxValue(),
      hasBorder: (key) => !!this.colors().get(key)?.border,
    }),
  );

  protected readonly lines = computed(() => {
    const { axisLength } = this.frame();
    const entities = [...this.chart().keys()];
    return this.indicators().map(({ data, meta }) => {
      const points = entities.map((entity, index) => ({
        entity,
        x: this.getBarCenter(index),
        y: axisLength - axisLength * (data[entity] ?? 0),
      }));
      const path = line<(typeof points)[number]>(
        ({ x }) => x,
        ({ y }) => y,
      ).curve(meta?.variant === 'curved' ? curveMonotoneX : curveLinear);
      return { points, path: path(points), color: meta?.color ?? ThemeColor.ACCENT_140 };
    });
  });

  protected getSegmentBox({ index, start, length }: BarSegment, hasBorder: boolean) {
    const { isVertical, axisLength, barThickness } = this.frame();
    const borderInset = hasBorder ? borderWidth : 0;
    const thickness = Math.max(0, barThickness - borderInset);
    const barEdge = this.getBarCenter(index) - thickness / 2;
    return isVertical
      ? { x: barEdge, y: axisLength - start - length, width: thickness, height: length }
      : { x: start, y: barEdge, width: length, height: thickness };
  }

  /** Returns the SVG transform for a label. In vertical bars, the text runs from bottom to top. */
  protected getLabelTransform(barIndex: number, labelStart: number): string {
    const { isVertical, axisLength } = this.frame();
    const barCenter = this.getBarCenter(barIndex);
    return isVertical
      ? `translate(${barCenter} ${axisLength - labelStart}) rotate(-90)`
      : `translate(${labelStart} ${barCenter})`;
  }

  private getBarCenter(barIndex: number): number {
    return (barIndex + 0.5) * this.frame().spacePerBar;
  }

  protected opacity(isFocused: boolean): number {
    return isFocused ? 1 : 0.2;
  }
}
