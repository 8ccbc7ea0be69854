import { inject, Service } from '@angular/core';
import { StoreQuery } from '@core/store/store-query';
import { type ReportPagingState, ReportPagingStore } from './report-paging.store';

@Service({ autoProvided: false })
export class ReportPagingQuery extends StoreQuery<ReportPagingState> {
  constructor() {
    super(inject(ReportPagingStore));
  }

  /** Returns null if the report is empty or the number of entries is unknown. */
  getLastPageNumber(): number | null {
    const { params, amount } = this.getValue();
    return amount ? Math.ceil(amount / params.size) : null;
  }
}
