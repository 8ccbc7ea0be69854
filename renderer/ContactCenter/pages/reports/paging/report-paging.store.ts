import { Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { randomGuid } from '@core/utils/guid-utils.model';
import type { ReportPageParams } from '@data/reports/report.model';
import type { ReportRequest } from '@data/reports/requests/report-query-params.model';

export const pageSizes = [30, 50, 100] as const;

export type ReportPagingState = {
  /** Whose pages and entries these are. Null until something is asked for. */
  list: ReportRequest | null;
  params: ReportPageParams;
  /** The number of entries on all pages. Null while it is not known. */
  amount: number | null;
};

/** The shown page of the active report. Each reports page has its own. */
@Service({ autoProvided: false })
export class ReportPagingStore extends BaseStore<ReportPagingState> {
  constructor() {
    super(
      { list: null, params: { pageNumber: 1, size: pageSizes[0] }, amount: null },
      { name: `report-paging__${randomGuid()}` },
    );
  }
}
