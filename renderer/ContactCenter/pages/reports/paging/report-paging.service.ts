import { inject, Service } from '@angular/core';
import { toFirstPage } from '@data/reports/report.model';
import { ReportPagingQuery } from './report-paging.query';
import { ReportPagingStore } from './report-paging.store';

/** Turns the pages. Each call loads the page, even the same one again. */
@Service({ autoProvided: false })
export class ReportPagingService {
  private readonly reportPagingQuery = inject(ReportPagingQuery);
  private readonly reportPagingStore = inject(ReportPagingStore);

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
