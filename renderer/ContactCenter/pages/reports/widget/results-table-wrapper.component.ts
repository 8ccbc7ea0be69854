/*
 * Reduces the load state, the availability of the data source and the data itself to a single key
 * that says what the panel displays. The shown columns determine a primary column type, and the
 * availability query is asked about that type. Nothing is loaded or sorted here: both the retry
 * and a new sorting are outputs that the parent has to act on.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ColumnAvailabilityQuery } from '@data/reports/column-availability.query';
import type { ReportData } from '@data/reports/report.model';
import type { ReportResults } from '@data/reports/report-results.model';
import { getPrimaryColumnType, type ReportProfile } from '@data/reports/report-profile.model';
import type { ReportSearch } from '@data/reports/report-search.model';
import type { ReportSorting } from '@data/reports/report-sorting.model';
import { EmptyResultsComponent } from '@ui-kit/empty-results/empty-results.component';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { switchMap } from 'rxjs';
import { tabReportId } from '../navigation/tab-report-id.model';
import { ResultsPosition } from '../results/results-position';
import { ResultsTableComponent } from '../results/results-table.component';
import { ReportLoadingComponent } from './report-loading.component';
import { UnavailableSourcePaneComponent } from './unavailable-source-pane.component';

/** Shows the table of a report, or a loading placeholder, an error or a notice instead. */
@Component({
  selector: 'app-results-table-wrapper',
  imports: [
    EmptyResultsComponent,
    LoadFailureComponent,
    ReportLoadingComponent,
    ResultsTableComponent,
    UnavailableSourcePaneComponent,
  ],
  providers: [ResultsPosition],
  templateUrl: './results-table-wrapper.component.html',
  styleUrl: './results-table-wrapper.component.scss',
  host: { role: 'tabpanel', '[id]': 'panelId()', '[attr.aria-labelledby]': 'reportProfile().id' },
})
export class ResultsTableWrapperComponent {
  readonly reportProfile = input.required<ReportProfile>();
  readonly reportData = input.required<ReportData | null>();
  /** The ids of the breakdowns, followed by those of the selected columns. */
  readonly shownColumns = input.required<readonly string[]>();
  readonly sorting = input.required<ReportSorting>();
  readonly search = input.required<ReportSearch>();
  readonly wide = input(false, { transform: booleanAttribute });
  readonly state = input.required<ReportResults['state']>();
  readonly sortingUpdated = output<ReportSorting>();
  readonly retry = output();

  private readonly columnAvailabilityQuery = inject(ColumnAvailabilityQuery);
  private readonly primaryColumnType = computed(() =>
    getPrimaryColumnType(this.reportProfile(), this.shownColumns()),
  );
  /**
   * When the column type changes, switchMap drops the previous lookup, so a late answer for the
   * old type can't replace the new one. The signal is undefined before the first answer, and it
   * keeps the last value while a later lookup is pending.
   */
  private readonly isAvailable = toSignal(
    toObservable(this.primaryColumnType).pipe(
      switchMap((type) => this.columnAvailabilityQuery.selectAvailability(type)),
    ),
  );
  protected readonly panelId = computed(() => tabReportId(this.reportProfile().id));
  /**
   * Input of nothing but spaces is no search: "  " gives "default", while " anna " gives "search".
   */
  protected readonly emptyVariant = computed(() =>
    this.search().input?.trim() ? 'search' : 'default',
  );
  /**
   * The order of the checks sets the priority. An undefined availability must be handled before
   * the negation below it, or the unavailable notice would show before the lookup has answered. An
   * unavailable source outranks a failed load, so "failed" without availability gives
   * "unavailable". Null data in any remaining state ends as "empty".
   */
  protected readonly content = computed(() => {
    const isAvailable = this.isAvailable();
    if (this.state() === 'loading' || isAvailable === undefined) return 'loading';
    if (!isAvailable) return 'unavailable';
    if (this.state() === 'failed') return 'failed';
    return this.reportData()?.nodes.length ? 'results' : 'empty';
  });
}
