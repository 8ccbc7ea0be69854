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
/** Between two bars, in px. */
const barGap = 16;

/**
 * Several charts with one pair of axes. Upright bars show the values, lying ones their shares in 100 %.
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
  /** Shows the bars as a placeholder, without texts. */
  readonly loading = input(false, { transform: booleanAttribute });
  readonly focus = input<ChartFocus>({});

  protected readonly colors = computed(() => {
    const { self, meta } = this.data();
    return colorSeries(self.flatMap(seriesOf), meta?.theme);
  });
  /** The axis ends at a round number, so that its ten steps are, too. */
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
        width: this.toWidth(chart),
        ...meta?.charts?.[index],
      }))
      .filter(({ hidden }) => !hidden);
  });
  /** Several charts can be told apart by their names alone. */
  protected readonly hasTitles = computed(
    () => this.data().self.length > 1 && this.shownCharts().some(({ label }) => label),
  );

  protected toLabels(chart: StackedChartData | undefined) {
    const labels = this.data().meta?.axis?.entities;
    return [...(chart?.keys() ?? [])].map((key) => ({ key, ...(labels?.[key] ?? { label: key }) }));
  }

  /** A chart that is hidden leaves the width of the others as it is. */
  private toWidth(chart: StackedChartData): string | null {
    const { self, meta } = this.data();
    if (meta?.widthCalculation !== 'dynamic') {
      return `calc((100% - ${self.length - 1} * var(--chart-gap)) / ${self.length})`;
    }
    const widths = this.toLabels(chart).map(({ size }) => size?.width ?? 0);
    return `${chart.size * (Math.max(meta.entity?.size ?? 0, ...widths) + barGap)}px`;
  }
}
