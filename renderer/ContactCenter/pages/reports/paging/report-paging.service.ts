import { inject, Service } from '@angular/core';
import { isFirstPage, toFirstPage } from '@data/reports/report.model';
import {
  asksForSameEntries,
  isSameAmount,
  type ReportRequest,
} from '@data/reports/requests/report-query-params.model';
import { ReportPagingQuery } from './report-paging.query';
import { ReportPagingStore } from './report-paging.store';

/** Switches between the pages of a report. Each call loads the page, even if it is already visible. */
@Service({ autoProvided: false })
export class ReportPagingService {
  private readonly reportPagingQuery = inject(ReportPagingQuery);
  private readonly reportPagingStore = inject(ReportPagingStore);

  /**
   * Returns to the first page if the new request is for different entries. The total is then
   * unknown until the entries have been counted.
   */
  startList(list: ReportRequest): void {
    this.reportPagingStore.update(({ list: latest, params, amount }) => ({
      list,
      params:
        isFirstPage(params) || (latest && asksForSameEntries(latest, list))
          ? params
          : toFirstPage(params),
      amount: latest && isSameAmount(latest, list) ? amount : null,
    }));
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
