/*
 * Connects the report inputs to the chart board. `chartData` combines the data, the profile and
 * the shown columns through `createReportChart`, with the names from `BreakdownNames`. Full screen
 * is the parent's state: keyboard handlers only emit a request, and the view changes when the
 * parent updates `isChartFullscreen`.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import type { ReportProfile } from '@data/reports/report-profile.model';
import type { ReportData } from '@data/reports/report.model';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { ChartBoardComponent } from '@ui-kit/charts/chart-board.component';
import { DefaultEntityInfoComponent } from '@ui-kit/charts/default-entity-info.component';
import { IconContractComponent, IconExpandComponent } from '../icons/results-icons.component';
import { BreakdownNames } from './breakdown-names';
import { createReportChart } from './report-chart.model';

/** Shows a report as bar charts. The reports page decides whether the charts fill the screen. */
@Component({
  selector: 'app-results-chart-wrapper',
  imports: [ChartBoardComponent, IconContractComponent, IconExpandComponent, IconLabelDirective],
  templateUrl: './results-chart-wrapper.component.html',
  styleUrl: './results-chart-wrapper.component.scss',
  host: {
    '[class.fullscreen]': 'isChartFullscreen()',
    '(document:keydown.escape)': 'leaveFullscreen($event)',
    '(document:keydown.shift.f6)': 'enterFullscreen()',
  },
})
export class ResultsChartWrapperComponent {
  readonly reportProfile = input.required<ReportProfile>();
  readonly reportData = input.required<ReportData | null>();
  /** If undefined, the chart includes all columns. */
  readonly shownColumns = input<readonly string[]>();
  readonly isLoading = input(false, { transform: booleanAttribute });
  /**
   * The output carries no value, so the parent has to derive the direction of the change from this
   * state.
   */
  readonly isChartFullscreen = input(false, { transform: booleanAttribute });
  /** Emits when the user wants to enter or exit full screen. */
  readonly chartFullscreen = output();

  private readonly breakdownNames = inject(BreakdownNames);

  /**
   * True while a column used as a breakdown waits for its names. Without data both ids are
   * undefined and match no column, so the result is false.
   */
  protected readonly areNamesLoading = computed(() => {
    const { primary, secondary } = this.reportData()?.breakdowns ?? {};
    return this.reportProfile().reportStructure.columns.some(
      (column) => [primary, secondary].includes(column.id) && this.breakdownNames.isLoading(column),
    );
  });
  /**
   * Null if there is no data or no rows. `nameValue` runs inside this computed signal, so the
   * signals that it reads, such as the one for loaded users, also cause the chart to be rebuilt.
   */
  protected readonly chartData = computed(() => {
    const reportData = this.reportData();
    if (!reportData?.nodes.length) return null;
    const { self, meta } = createReportChart(reportData, this.reportProfile(), {
      shownColumns: this.shownColumns(),
      nameValue: this.breakdownNames.nameValue,
    });
    // `meta` may be undefined, which the spread accepts.
    return { self, meta: { ...meta, entityInfoComponent: DefaultEntityInfoComponent } };
  });

  /** If a menu is open, Escape only closes the menu. */
  protected leaveFullscreen(event: Event): void {
    // The key is heard on the whole document, so the state must be checked. Otherwise Escape would
    // send a request outside full screen too, and it would look the same as a request to enter.
    if (this.isChartFullscreen() && !event.defaultPrevented) this.chartFullscreen.emit();
  }

  protected enterFullscreen(): void {
    // Pressing the keys again in full screen does nothing, since another event would be taken for
    // a request to leave.
    if (!this.isChartFullscreen()) this.chartFullscreen.emit();
  }
}
