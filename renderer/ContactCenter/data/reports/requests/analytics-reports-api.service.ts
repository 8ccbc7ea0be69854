import { inject, Service } from '@angular/core';
import type { ReportProfileDefinition } from '../profiles/profile-definition.model';
import type { ReportData, ReportExportType } from '../report.model';
import type { ReportQueryParams, ReportRequest } from './report-query-params.model';

/** What the page asks of the statistics service. A test brings its own. */
@Service({ factory: (): AnalyticsReportsService => inject(AnalyticsReportsApiService) })
export abstract class AnalyticsReportsService {
  /** Reads the profiles file, in which the analyses are described. */
  abstract getReportProfiles(): Promise<ReportProfileDefinition[]>;
  abstract getReport(params: ReportQueryParams): Promise<ReportData>;
  /** Returns the file. */
  abstract export(request: ReportRequest, options: { type: ReportExportType }): Promise<Blob>;
}

/** Reads the analyses from the statistics service. */
@Service()
export class AnalyticsReportsApiService implements AnalyticsReportsService {
  async getReportProfiles(): Promise<ReportProfileDefinition[]> {
    return [];
  }
  getReport(): Promise<ReportData> {
    throw new Error('TODO');
  }
  export(): Promise<Blob> {
    throw new Error('TODO');
  }
}
