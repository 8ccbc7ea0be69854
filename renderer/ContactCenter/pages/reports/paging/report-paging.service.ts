import { inject, Service } from '@angular/core';
import { isFirstPage, toFirstPage } from '@data/reports/report.model';
import {
  asksForSameEntries,
  isSameAmount,
  type ReportRequest,
} from '@data/reports/requests/report-query-params.model';
import { ReportPagingQuery } from './report-paging.query';
import { ReportPagingStore } from './report-paging.store';

/** Turns the pages of a report. Each call loads the page, even if it is already visible. */
@Service({ autoProvided: false })
export class ReportPagingService {
  private readonly reportPagingQuery = inject(ReportPagingQuery);
  private readonly reportPagingStore = inject(ReportPagingStore);

  /**
   * A different list starts at its first page, and its number of entries is unknown until it is
   * counted.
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
