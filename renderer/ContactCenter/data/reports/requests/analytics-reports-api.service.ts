/*
 * Loads the report profiles from a static asset, and requests statistics reports and their exports
 * over HTTP. Both kinds of report request first wait for the account's creation date, build a body
 * with `buildAnalyticsReportRequest` and post it to an address made from the profile's `source`.
 * The rows of a report are then mapped to nodes, while an export is returned as a Blob.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import type { RestAddress } from '@core/http/rest-api.service';
import { authorized, RestApiService } from '@core/http/rest-api.service';
import { WINDOW } from '@core/platform/window';
import { PayloadTooLargeError } from '@core/utils/api-errors.model';
import { firstValueFrom } from 'rxjs';
import type { ReportProfileDefinition } from '../profiles/profile-definition.model';
import type { ReportData, ReportExportType } from '../report.model';
import type { ReportProfile } from '../report-profile.model';
import { type AnalyticsReportResponse, mapAnalyticsReportResponse } from './analytics-answer.model';
import { buildAnalyticsReportRequest } from './analytics-request.model';
import type { ReportQueryParams, ReportRequest } from './report-query-params.model';

/** Sends requests to the statistics service. Tests provide their own implementation. */
@Service({ factory: (): AnalyticsReportsService => inject(AnalyticsReportsApiService) })
export abstract class AnalyticsReportsService {
  /** Loads the profiles file, which describes the analyses. */
  abstract getReportProfiles(): Promise<ReportProfileDefinition[]>;
  abstract getReport(params: ReportQueryParams): Promise<ReportData>;
  abstract export(request: ReportRequest, options: { type: ReportExportType }): Promise<Blob>;
}

@Service()
export class AnalyticsReportsApiService extends RestApiService implements AnalyticsReportsService {
  protected override readonly serviceLogName = 'AnalyticsReportsApiService';
  private readonly window = inject(WINDOW);

  /**
   * The file is part of the build. The build id in the URL keeps browsers from using an old copy.
   */
  getReportProfiles(): Promise<ReportProfileDefinition[]> {
    const url = `assets/features/reports.json?v=${this.window.BUILD_ID ?? ''}`;
    return firstValueFrom(this.$http.get<ReportProfileDefinition[]>(url));
  }

  async getReport(params: ReportQueryParams): Promise<ReportData> {
    const { profile, breakdowns, pageParams } = params;
    const request = buildAnalyticsReportRequest(params, await this.getAccountCreationDate());
    // Only the table is paged. The export below sends the same kind of body without `page` and
    // `pageSize`.
    const body = { ...request, page: pageParams.pageNumber, pageSize: pageParams.size };
    const address = this.getAddress(profile, 'report');
    try {
      const response = await this.send<AnalyticsReportResponse>('getReport', 'POST', address, {
        body,
      });
      return mapAnalyticsReportResponse(response, profile, breakdowns);
    } catch (error) {
      // Status 413 gets its own error type, so that callers can tell an oversized report from
      // other failures. Other errors are rethrown unchanged. That includes errors from the
      // mapping, because it runs inside the `try`.
      const isReportTooLarge = error instanceof HttpErrorResponse && error.status === 413;
      throw isReportTooLarge ? new PayloadTooLargeError(error.message) : error;
    }
  }

  async export(request: ReportRequest, { type }: { type: ReportExportType }): Promise<Blob> {
    const accountCreated = await this.getAccountCreationDate();
    // `forExport` makes the builder take `showExportColumns` of the columns instead of
    // `showColumns`.
    const body = buildAnalyticsReportRequest(request, accountCreated, { forExport: true });
    return this.sendTo('export', this.getAddress(request.profile, type), (url) =>
      this.$http.post(url, body, { ...authorized, responseType: 'blob' }),
    );
  }

  /**
   * The last part is `report` for the table and the export type for a file, so the values of
   * `ReportExportType` must match the resource names of the service.
   */
  private getAddress({ source }: ReportProfile, resource: string): RestAddress {
    return ['statisticsApiBaseUrl', source, resource];
  }

  private getAccountCreationDate(): Promise<string> {
    return firstValueFrom(this.configQuery.selectCreatedDate());
  }
}
