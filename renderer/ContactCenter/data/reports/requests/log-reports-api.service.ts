import { inject, Service } from '@angular/core';
import type { ReportData } from '../report.model';
import type { ReportQueryParams, ReportRequest } from './report-query-params.model';

/** What the page asks of the request log. A test brings its own. */
@Service({ factory: (): LogReportsService => inject(LogReportsApiService) })
export abstract class LogReportsService {
  abstract getCallLogReport(params: ReportQueryParams): Promise<ReportData>;
  /** Counts the calls on all pages. */
  abstract getCallLogTotalAmount(request: ReportRequest): Promise<number>;
  /** Returns the address of a CSV file. */
  abstract getCallLogExportLink(request: ReportRequest): Promise<string>;
  abstract getMessageLogReport(params: ReportQueryParams): Promise<ReportData>;
  abstract getMessageLogTotalAmount(request: ReportRequest): Promise<number>;
  abstract getMessageLogExportLink(request: ReportRequest): Promise<string>;
}

/** Reads calls and messages from the request log. */
@Service()
export class LogReportsApiService implements LogReportsService {
  getCallLogReport(): Promise<ReportData> {
    throw new Error('TODO');
  }
  getCallLogTotalAmount(): Promise<number> {
    throw new Error('TODO');
  }
  getCallLogExportLink(): Promise<string> {
    throw new Error('TODO');
  }
  getMessageLogReport(): Promise<ReportData> {
    throw new Error('TODO');
  }
  getMessageLogTotalAmount(): Promise<number> {
    throw new Error('TODO');
  }
  getMessageLogExportLink(): Promise<string> {
    throw new Error('TODO');
  }
}
