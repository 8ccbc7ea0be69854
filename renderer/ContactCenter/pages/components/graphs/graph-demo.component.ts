import { Component, computed, input, linkedSignal, signal } from '@angular/core';
import { getRandomInt } from '@core/utils/number-utils.model';
import { ChartBoardComponent } from '@ui-kit/charts/chart-board.component';
import {
  type ChartBoardData,
  type ChartValue,
  type ChartVariant,
  type PieChartData,
  type StackedChartData,
  toggleChartHidden,
} from '@ui-kit/charts/chart-data.model';
import { ChartLegendComponent, type LegendEvent } from './chart-legend.component';
import { createStackedLegend, pieLegend } from './demo-charts';

type BoardData = ChartBoardData<StackedChartData> | ChartBoardData<PieChartData>;

/**
 * The index of the legend block for the indicator lines. The two blocks before it are for the user
 * statuses and the softphone statuses.
 */
const indicatorsBlock = 2;
/** The charts alternate between user statuses and softphone statuses. */
const chartKindCount = 2;
const MAX_BAR_VALUE = 100;
const MAX_SLICE_VALUE = 20;

/** Demonstrates a chart board and its legend. Buttons change the data. */
@Component({
  selector: 'app-graph-demo',
  imports: [ChartBoardComponent, ChartLegendComponent],
  template: `
    <h2>{{ heading() }}</h2>
    <div class="buttons">
      <button type="button" class="secondary" (click)="randomize()">Randomize</button>
      <button type="button" class="secondary" (click)="clear()">Clear</button>
      <button type="button" class="secondary" (click)="toggleLoading()">Toggle loading</button>
    </div>
    <div class="row" [style.height.px]="height()">
      <app-chart-board
        [variant]="variant()"
        [data]="shownData()"
        [loading]="loading()"
        [focusProperty]="focus()"
        [entityTooltip]="variant() === 'pie' ? null : 'View details'"
      />
      <app-chart-legend
        [blocks]="legend()"
        [loading]="loading()"
        [viewonly]="variant() === 'pie'"
        (entityHover)="focusSeries($event)"
        (blockHidden)="toggleBlock($event)"
      />
    </div>
  `,
  styles: `
    .buttons {
      display: flex;
      gap: 8px;
      margin-block: 16px;
    }
    .row {
      display: grid;
      grid-template-columns: minmax(0, 1fr) 320px;
      gap: 16px;
    }
  `,
})
export class GraphDemoComponent {
  readonly heading = input.required<string>();
  readonly variant = input.required<ChartVariant>();
  readonly initial = input.required<BoardData>();
  readonly height = input(400);

  protected readonly data = linkedSignal(this.initial);
  protected readonly loading = signal(false);
  protected readonly focus = signal<string | null>(null);
  protected readonly areIndicatorsHidden = signal(false);

  protected readonly legend = computed(() => {
    const data = this.data();
    return isStacked(data) ? createStackedLegend(data, this.areIndicatorsHidden()) : pieLegend;
  });
  protected readonly shownData = computed((): ChartBoardData => {
    const { self, meta } = this.data();
    const charts = meta?.charts?.map((chart) => ({ ...chart, indicators: [] }));
    return this.areIndicatorsHidden() ? { self, meta: { ...meta, charts } } : { self, meta };
  });

  protected randomize(): void {
    this.changeValues((maxValue) => getRandomInt(0, maxValue));
  }

  protected clear(): void {
    this.changeValues(() => 0);
  }

  protected toggleLoading(): void {
    this.loading.update((loading) => !loading);
  }

  protected focusSeries({ target, value }: LegendEvent<string>): void {
    this.focus.set(value ? target : null);
  }

  /**
   * Hides or shows the indicator lines, the user status charts or the softphone status charts,
   * depending on the clicked legend block.
   */
  protected toggleBlock({ target: block, value: isHidden }: LegendEvent<number>): void {
    if (block === indicatorsBlock) {
      this.areIndicatorsHidden.set(isHidden);
      return;
    }
    const getLegendBlock = (chartIndex: number) => chartIndex % chartKindCount;
    this.data.update((data) => {
      const { self: charts, meta } = data;
      const describedCharts = [...charts.keys()].filter((index) => getLegendBlock(index) === block);
      return { ...data, meta: toggleChartHidden(meta, describedCharts) } as BoardData;
    });
  }

  private changeValues(createValue: (maxValue: number) => number): void {
    const changeBar = (values: readonly ChartValue[]) =>
      values.map(({ group }) => ({ group, value: createValue(MAX_BAR_VALUE) }));
    const changeSlice = () => createValue(MAX_SLICE_VALUE);
    this.data.update((data) =>
      isStacked(data)
        ? { ...data, self: data.self.map((chart) => mapValues(chart, changeBar)) }
        : { ...data, self: data.self.map((chart) => mapValues(chart, changeSlice)) },
    );
  }
}

const mapValues = <From, To>(map: ReadonlyMap<string, From>, change: (value: From) => To) =>
  new Map([...map].map(([key, value]) => [key, change(value)]));

const isStacked = (data: BoardData): data is ChartBoardData<StackedChartData> =>
  data.self.some((chart) => [...chart.values()].some(Array.isArray));
