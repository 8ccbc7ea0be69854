import { inject, Service } from '@angular/core';
import { isFirstPage, toFirstPage } from '@data/reports/report.model';
import {
  asksForSameEntries,
  isSameAmount,
  type ReportRequest,
} from '@data/reports/requests/report-query-params.model';
import { ReportPagingQuery } from './report-paging.query';
import { ReportPagingStore } from './report-paging.store';

/** Opens the pages of a report. Opening the current page again reloads it. */
@Service({ autoProvided: false })
export class ReportPagingService {
  private readonly reportPagingQuery = inject(ReportPagingQuery);
  private readonly reportPagingStore = inject(ReportPagingStore);

  /**
   * Call this before the report is loaded. If the request has changed, clears the total and returns
   * to the first page. If only the breakdowns have changed, keeps the current page.
   */
  adaptToRequest(request: ReportRequest): void {
    this.reportPagingStore.update(({ request: previousRequest, params, amount }) => {
      const keepsPage = !!previousRequest && asksForSameEntries(previousRequest, request);
      const keepsAmount = !!previousRequest && isSameAmount(previousRequest, request);
      return {
        request,
        params: keepsPage || isFirstPage(params) ? params : toFirstPage(params),
        amount: keepsAmount ? amount : null,
      };
    });
  }

  goTo(pageNumber: number): void {
    if (pageNumber < 1) throw new Error('page number cannot be less than 1');
    if (pageNumber > (this.reportPagingQuery.getLastPageNumber() ?? Infinity)) {
      throw new Error('page number cannot be greater than last page');
    }
    this.reportPagingStore.update(({ params }) => ({ params: { ...params, pageNumber } }));
  }

  goToInitialPage(): void {
    this.reportPagingStore.update(({ params }) => ({ params: toFirstPage(params) }));
  }

  changeSize(size: number): void {
    this.reportPagingStore.update({ params: { pageNumber: 1, size } });
  }

  setAmount(amount: number | null): void {
    this.reportPagingStore.update({ amount });
  }
}

export const reportPagingProviders = [ReportPagingQuery, ReportPagingService, ReportPagingStore];
