import { ReportQueryParamsService } from './report-query-params.service';
import { ReportsViewQuery } from './reports-view.query';
import { ReportsViewService } from './reports-view.service';
import { ReportsViewStore } from './reports-view.store';

/** Each visit to the reports page creates new instances of these services. */
export const reportsViewProviders = [
  ReportQueryParamsService,
  ReportsViewQuery,
  ReportsViewService,
  ReportsViewStore,
];
