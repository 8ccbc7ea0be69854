import { ReportQueryParamsService } from './report-query-params.service';
import { ReportsViewQuery } from './reports-view.query';
import { ReportsViewService } from './reports-view.service';
import { ReportsViewStore } from './reports-view.store';

/** What each reports page has for itself. */
export const reportsViewProviders = [
  ReportQueryParamsService,
  ReportsViewQuery,
  ReportsViewService,
  ReportsViewStore,
];
