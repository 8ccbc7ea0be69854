import { Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { randomGuid } from '@core/utils/guid-utils.model';
import type { ReportPageParams } from '@data/reports/report.model';
import type { ReportRequest } from '@data/reports/requests/report-query-params.model';

export const pageSizes = [30, 50, 100] as const;

export type ReportPagingState = {
  /** The latest report request. Null until a report is requested. */
  request: ReportRequest | null;
  params: ReportPageParams;
  /** The total number of entries, or null while it is unknown. */
  amount: number | null;
};

/** Holds the current page of a report. Each visit to the reports page creates a new store. */
@Service({ autoProvided: false })
export class ReportPagingStore extends BaseStore<ReportPagingState> {
  constructor() {
    super(
      { request: null, params: { pageNumber: 1, size: pageSizes[0] }, amount: null },
      { name: `report-paging__${randomGuid()}` },
    );
  }
}
