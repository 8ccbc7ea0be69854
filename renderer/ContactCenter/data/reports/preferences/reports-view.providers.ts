import { ReportQueryParamsService } from './report-query-params.service';
import { ReportsViewQuery } from './reports-view.query';
import { ReportsViewService } from './reports-view.service';
import { ReportsViewStore } from './reports-view.store';

/** Every reports page has its own instances of these services. */
export const reportsViewProviders = [
  ReportQueryParamsService,
  ReportsViewQuery,
  ReportsViewService,
  ReportsViewStore,
];
