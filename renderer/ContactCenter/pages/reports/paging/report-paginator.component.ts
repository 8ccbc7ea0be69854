/*
 * Connects the plain paginator to the paging store of the active report. State flows from the
 * store through ReportPagingQuery into the inputs, and the user's actions go back through
 * ReportPagingService, which updates the store. The paging classes aren't provided automatically,
 * so an ancestor must list reportPagingProviders, and it must be the same ancestor that serves the
 * code loading the report, or the two would see different pages.
 */
import { Component, computed, inject } from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ReportsViewQuery } from '@data/reports/preferences/reports-view.query';
import { isFirstPage } from '@data/reports/report.model';
import { hasRows } from '@data/reports/report-results.model';
import { PaginatorComponent } from './paginator.component';
import { ReportPagingQuery } from './report-paging.query';
import { ReportPagingService } from './report-paging.service';
import { pageSizes } from './report-paging.store';

/** Lets the user page through the active report. Disabled while the report is loading or empty. */
@Component({
  selector: 'app-report-paginator',
  imports: [PaginatorComponent],
  template: `
    @let params = paging().params;
    <app-paginator
      [size]="params.size"
      [presetSizes]="pageSizes"
      [pageNumber]="params.pageNumber"
      [total]="paging().amount"
      [lastPageNumber]="lastPageNumber()"
      [disabled]="isLocked()"
      (pageNumberChange)="reportPagingService.goTo($event)"
      (sizeChange)="changeSize($event)"
    />
  `,
})
export class ReportPaginatorComponent {
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly reportPagingQuery = inject(ReportPagingQuery);
  protected readonly reportPagingService = inject(ReportPagingService);

  protected readonly pageSizes = pageSizes;
  protected readonly paging = this.reportPagingQuery.selectSignal((query) => query.getValue());
  /**
   * With 101 entries and 50 per page this is 3. It is null for an empty report or an unknown
   * amount, and goTo then has no upper bound.
   */
  protected readonly lastPageNumber = this.reportPagingQuery.selectSignal((query) =>
    query.getLastPageNumber(),
  );
  private readonly results = inject(ReportsViewQuery).selectSignal(
    (query) => query.getValue().results,
  );
  /**
   * An empty report on page 1 is locked. If page 3 fails to load and the amount is unknown, the
   * page number alone keeps the controls enabled. Loading locks them in either case.
   */
  protected readonly isLocked = computed(() => {
    const results = this.results();
    const { amount, params } = this.paging();
    // If a page failed to load, the user must still be able to open the other pages.
    const hasPages = !!amount || hasRows(results) || !isFirstPage(params);
    return results.state === 'loading' || !hasPages;
  });

  protected changeSize(size: number): void {
    // This also returns to page 1, because the old page may not exist at the new size: 300 entries
    // fill 10 pages of 30 but just 3 pages of 100.
    this.reportPagingService.changeSize(size);
    this.analyticsService.sendEvent('RowsQuantity', this.analyticsScreen.value, { value: size });
  }
}
