import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { roundUp } from '@core/utils/number-utils.model';
import { AxisItemComponent } from './axis-item.component';
import {
  type ChartBoardData,
  colorSeries,
  maxTotal,
  type StackedChartData,
} from './chart-data.model';
import { type ChartFocus, StackedChartComponent } from './stacked-chart.component';
import { seriesOf } from './stacked-bars.model';

const tenths = Array.from({ length: 11 }, (_, index) => index / 10);
const barGap = 16;

/**
 * Shows one or more bar charts with shared axes. Vertical bars show values, and horizontal bars
 * show percentages.
 */
@Component({
  selector: 'app-stacked-board',
  imports: [AxisItemComponent, NgTemplateOutlet, StackedChartComponent],
  templateUrl: './stacked-board.component.html',
  styleUrl: './stacked-board.component.scss',
  host: {
    '[class]': 'direction()',
    '[class.loading]': 'loading()',
    '[class.with-titles]': 'hasTitles()',
  },
})
export class StackedBoardComponent {
  readonly data = input.required<ChartBoardData<StackedChartData>>();
  readonly direction = input.required<'up' | 'right'>();
  /** Whether `data` is only a loading placeholder. If so, the labels and numbers are hidden. */
  readonly loading = input(false, { transform: booleanAttribute });
  readonly focus = input<ChartFocus>({});

  protected readonly colors = computed(() => {
    const { self, meta } = this.data();
    return colorSeries(self.flatMap(seriesOf), meta?.theme);
  });
  /**
   * The highest value on the axis. It is rounded up, so that all grid lines are labelled with round
   * numbers.
   */
  protected readonly maxValue = computed(() =>
    this.direction() === 'up'
      ? roundUp(maxTotal(this.shownCharts().map(({ chart }) => chart)))
      : undefined,
  );
  protected readonly ticks = computed(() => {
    const maxValue = this.maxValue() ?? 100;
    return tenths.map((tenth) => Math.round(tenth * maxValue));
  });

  protected readonly shownCharts = computed(() => {
    const { self, meta } = this.data();
    return self
      .map((chart, index) => ({
        chart,
        index,
        width: this.getChartWidth(chart),
        ...meta?.charts?.[index],
      }))
      .filter(({ hidden }) => !hidden);
  });
  /** Titles are shown only if there are several charts to tell apart. */
  protected readonly hasTitles = computed(
    () => this.data().self.length > 1 && this.shownCharts().some(({ label }) => label),
  );

  protected toLabels(chart: StackedChartData | undefined) {
    const labels = this.data().meta?.axis?.entities;
    return [...(chart?.keys() ?? [])].map((key) => ({ key, ...(labels?.[key] ?? { label: key }) }));
  }

  /**
   * Returns the CSS width of a chart. Hidden charts are counted too, so that the visible charts
   * keep their width when the user hides one.
   */
  private getChartWidth(chart: StackedChartData): string {
    const { self: charts, meta } = this.data();
    if (meta?.widthCalculation !== 'dynamic') {
      return `calc((100% - ${charts.length - 1} * var(--chart-gap)) / ${charts.length})`;
    }
    const barCount = chart.size;
    const labelWidths = this.toLabels(chart).map(({ size }) => size?.width ?? 0);
    const barWidth = Math.max(meta.entity?.size ?? 0, ...labelWidths);
    return `${barCount * (barWidth + barGap)}px`;
  }
}
