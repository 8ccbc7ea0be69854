import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { isSameList } from '@core/store/read-on-change';
import {
  isTimeColumn,
  type ReportColumn,
  type ReportProfile,
} from '@data/reports/report-profile.model';
import type { ReportData } from '@data/reports/report.model';
import type { ReportSearch } from '@data/reports/report-search.model';
import type { ReportColumnSorting, ReportSorting } from '@data/reports/report-sorting.model';
import { UsersGroupsQuery } from '@data/users-groups/users-groups.query';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { addHeights } from '@ui-kit/scroll/row-window.model';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { ScrollTableDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { DeletedVoicemails } from './cells/deleted-voicemails';
import { HeaderButtonComponent } from './header/header-button.component';
import { ResultsCellComponent } from './result-cell.component';
import { arrangeColumns, changeSorting, findColumnsInView } from './result-columns.model';
import {
  createRowGroups,
  getRowHeight,
  listShownRows,
  type ResultRow,
  toggleGroup,
} from './result-rows.model';
import { ResultsPosition } from './results-position';
import { ResultsTableAnalyticsService } from './results-table-analytics.service';
import { RowFiller } from './row-filler';

/**
 * Shows the rows of a report. With two breakdowns, each row can be expanded to show its details.
 */
@Component({
  selector: 'app-results-table',
  imports: [
    HeaderButtonComponent,
    ResultsCellComponent,
    RowWindowDirective,
    ScrollbarComponent,
    ScrollTableDirective,
  ],
  templateUrl: './results-table.component.html',
  styleUrl: './results-table.component.scss',
  host: { '[class.wide]': 'wide()' },
})
export class ResultsTableComponent {
  readonly reportData = input.required<ReportData>();
  readonly profile = input.required<ReportProfile>();
  /** The ids of the columns in display order, starting with the breakdowns. */
  readonly shownColumns = input.required<readonly string[]>();
  readonly sorting = input<ReportSorting>({});
  readonly search = input<ReportSearch | null>(null);
  /** Whether the rows are tall enough for a second line. */
  readonly wide = input(false, { transform: booleanAttribute });
  /** Emits the new sorting of the whole table, not only of the changed column. */
  readonly sortingUpdated = output<ReportSorting>();

  private readonly analyticsService = inject(ResultsTableAnalyticsService);
  private readonly position = inject(ResultsPosition);
  private readonly scrollbar = viewChild.required(ScrollbarComponent);

  private readonly profileColumns = computed(
    () => new Map(this.profile().reportStructure.columns.map((column) => [column.id, column])),
  );
  private readonly breakdowns = computed(() => this.reportData().breakdowns);
  protected readonly columns = computed(() =>
    arrangeColumns(this.profileColumns(), this.shownColumns(), {
      breakdowns: this.breakdowns(),
      sorting: this.sorting(),
      isWide: this.wide(),
    }),
  );
  /** The width of the first column, which stays visible during horizontal scrolling. */
  protected readonly primaryWidth = computed(
    () => this.columns().find(({ column }) => column.primary)?.width ?? 0,
  );
  protected readonly tableWidth = computed(() =>
    this.columns().reduce((sum, { width }) => sum + width, 0),
  );

  protected readonly isTimePrimaryBreakdown = computed(() => {
    const column = this.profileColumns().get(this.breakdowns()?.primary ?? '');
    return !!column && isTimeColumn(column);
  });
  protected readonly secondaryBreakdownColumn = computed(() =>
    this.profileColumns().get(this.breakdowns()?.secondary ?? ''),
  );
  protected readonly isTimeSecondaryBreakdown = computed(() => {
    const column = this.secondaryBreakdownColumn();
    return !!column && isTimeColumn(column);
  });
  protected readonly groupingEnabled = computed(() => !!this.breakdowns()?.secondary);

  private readonly rowGroups = computed(() =>
    createRowGroups(this.reportData(), this.profile().id),
  );
  /** The indexes of the expanded groups. New data closes all groups. */
  private readonly openGroups = linkedSignal<unknown, ReadonlySet<number>>({
    source: this.reportData,
    computation: () => new Set(),
  });
  /** The index of the group that is opening or closing. */
  private readonly loadingGroup = signal<number | null>(null);
  protected readonly rows = computed(() => listShownRows(this.rowGroups(), this.openGroups()));
  protected readonly rowHeights = computed(() =>
    this.rows().map((row) => getRowHeight(row, this.wide())),
  );

  protected readonly expectedHeight = this.position.height;
  private readonly rowWindow = viewChild.required(RowWindowDirective);
  protected readonly window = computed(() => this.rowWindow().window());
  protected readonly rowsInView = computed(() =>
    this.rows().slice(this.window().start, this.window().end),
  );
  protected readonly columnsInView = computed(
    () =>
      findColumnsInView(this.columns(), {
        left: this.position.recall(this.profile().id),
        width: innerWidth, // At least as wide as the visible part of the table
      }),
    { equal: isSameList },
  );
  protected readonly rowFiller = new RowFiller({
    rowsInView: this.rowsInView,
    columnsInView: this.columnsInView,
    columns: this.columns,
  });

  /** Undefined until the workgroups have been loaded. All cells share this signal. */
  protected readonly availableWorkgroups = inject(UsersGroupsQuery).selectSignal((groups) =>
    groups.getHasCache() ? groups.getAll() : undefined,
  );

  constructor() {
    // Creates the service now, so that it also records deletions of voicemails whose rows aren't
    // visible.
    inject(DeletedVoicemails);
    const destroyRef = inject(DestroyRef);
    afterNextRender(() => {
      destroyRef.onDestroy(() => (this.position.height = this.rowWindow().visibleHeight()));
      const scrollbar = this.scrollbar();
      const left = this.position.recall(this.profile().id);
      if (left > 0) scrollbar.scrollTo({ left });
      scrollbar.scrolled
        .pipe(takeUntilDestroyed(destroyRef))
        .subscribe(({ scrollLeft }) => this.position.remember(this.profile().id, scrollLeft));
    });
  }

  protected isOpen({ group, isChild }: ResultRow): boolean {
    return !isChild && this.openGroups().has(group);
  }

  protected isLoading({ group, isChild }: ResultRow): boolean {
    return !isChild && this.loadingGroup() === group;
  }

  /** In detail rows, the first column shows the secondary breakdown. */
  protected getColumn(
    column: ReportColumn,
    { isChild }: ResultRow,
    isFirstColumn: boolean,
  ): ReportColumn {
    const showsSecondaryBreakdown = isChild && isFirstColumn;
    return showsSecondaryBreakdown ? (this.secondaryBreakdownColumn() ?? column) : column;
  }

  protected setSorting(column: ReportColumn, sorting: ReportColumnSorting | null): void {
    this.sortingUpdated.emit(changeSorting(this.sorting(), column, sorting));
    this.analyticsService.sendSortingEvent(column, sorting);
  }

  /**
   * Opens or closes the group of the clicked row. Shows the loading indicator first, because the
   * page can't be updated while it renders hundreds of rows.
   */
  protected showGroup(clickedRow: ResultRow, shouldOpen: boolean): void {
    this.loadingGroup.set(clickedRow.group);
    setTimeout(() => {
      this.toggleGroupOf(clickedRow, shouldOpen);
      this.loadingGroup.set(null);
    });
  }

  /** If a group above the clicked row closes, scrolls the table so that the row doesn't move. */
  private toggleGroupOf(clickedRow: ResultRow, shouldOpen: boolean): void {
    const singleSelection = this.profile().reportStructure.breakdowns?.singleSelection;
    const rowTopBefore = this.findTop(clickedRow);
    this.openGroups.update((openGroups) =>
      toggleGroup(openGroups, clickedRow.group, { shouldOpen, singleSelection }),
    );
    const rowShift = this.findTop(clickedRow) - rowTopBefore;
    if (rowShift !== 0) this.rowWindow().keepRowsInPlace(rowShift);
  }

  private findTop(row: ResultRow): number {
    const rowEnds = addHeights(this.rowHeights());
    const previousRowIndex = this.rows().indexOf(row) - 1;
    return rowEnds[previousRowIndex] ?? 0;
  }
}
