import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { isGrouped, type ReportData } from '@data/reports/report.model';
import type { ReportProfile } from '@data/reports/report-profile.model';
import type { ReportSearch } from '@data/reports/report-search.model';
import type { ReportSorting } from '@data/reports/report-sorting.model';

/** The rows of a report. */
@Component({
  selector: 'app-results-table',
  template: `{{ rows() }} rows`,
})
export class ResultsTableComponent {
  readonly reportData = input.required<ReportData>();
  readonly profile = input.required<ReportProfile>();
  /** The breakdowns, then the chosen columns. */
  readonly shownColumns = input.required<readonly string[]>();
  readonly sorting = input.required<ReportSorting>();
  readonly search = input<ReportSearch | null>(null);
  readonly wide = input(false, { transform: booleanAttribute });
  /** The whole new sorting. */
  readonly sortingUpdated = output<ReportSorting>();

  protected readonly rows = computed(() => {
    const { nodes } = this.reportData();
    return isGrouped(nodes) ? `${nodes.length} groups of` : nodes.length;
  });
}
