/*
 * Fetches a report as CSV in the background and hands it over through toasts. A call to export
 * passes through the runner to prepareFile, which checks access, shows progress and waits for
 * load. A success ends in a toast whose button starts the actual download, and a failure ends in
 * an error toast and an analytics event. Nothing is saved to disk before the user presses that
 * button, so the toast's handler keeps the file or link until then. The id of that toast is the
 * state that one export passes on to the next.
 */
import { inject, Service } from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { FileLoader } from '@core/utils/file-loader.service';
import { SingleRun } from '@core/utils/task-queues.model';
import { ReportAccessControlService } from '@data/access/report-access-control.service';
import { isCallLogReportProfileId, isLogReportProfileId } from '@data/reports/report.model';
import { AnalyticsReportsService } from '@data/reports/requests/analytics-reports-api.service';
import { LogReportsService } from '@data/reports/requests/log-reports-api.service';
import type { ReportRequest } from '@data/reports/requests/report-query-params.model';
import { getExportErrorCode, getExportErrorMessage } from './export-failure.model';

/**
 * Exports reports to CSV files, one at a time. An export continues when the user opens another
 * page, and the finished file can be downloaded there.
 */
@Service()
export class ReportExportService {
  private readonly analyticsReportsService = inject(AnalyticsReportsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly fileLoader = inject(FileLoader);
  private readonly logReportsService = inject(LogReportsService);
  private readonly reportAccessControlService = inject(ReportAccessControlService);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  private readonly exporting = new SingleRun();
  /**
   * Comes from the same runner that export uses, so it must be declared after that field.
   */
  readonly isRunning = this.exporting.isRunning;
  /** The id of the toast with the download button for the last export. */
  private downloadToastId: string | null = null;

  async export(request: ReportRequest): Promise<void> {
    await this.exporting.run(() => this.prepareFile(request));
  }

  private async prepareFile(request: ReportRequest): Promise<void> {
    // Comes before any other step, so a user without the right to export keeps the download toast
    // of an earlier export and no export event is sent.
    if (!this.reportAccessControlService.mayExport()) {
      this.toastNotificationsService.openDefaultAccessError();
      return;
    }
    // The old toast's button still holds the previous file. Closing it here keeps two download
    // offers from standing side by side.
    if (this.downloadToastId) this.toastNotificationsService.close(this.downloadToastId);
    // This toast doesn't close by itself, so its id is kept for the finally block.
    const progressToastId = this.toastNotificationsService.openInfo(
      'File being prepared. Feel free to continue using the system while we get this ready for you.',
      { preventAutoclose: true },
    );
    this.analyticsService.sendEvent('Reports_Export_CSV', this.analyticsScreen.value);
    try {
      // The await has to stay inside the try block, or a rejected request would skip
      // reportFailure. A profile named "Calls" gives the file name "Calls.csv".
      this.offerDownload(await this.load(request), `${request.profile.name}.csv`);
    } catch (error) {
      this.reportFailure(error);
    } finally {
      // Runs after success and after failure, once the toast with the outcome has been requested.
      this.toastNotificationsService.close(progressToastId);
    }
  }

  /** Returns the CSV file. For call and message logs, returns a download link instead. */
  private async load(request: ReportRequest): Promise<Blob | string> {
    const { id } = request.profile;
    if (!isLogReportProfileId(id)) {
      return this.analyticsReportsService.export(request, { type: 'csv' });
    }
    const link = isCallLogReportProfileId(id)
      ? await this.logReportsService.getCallLogExportLink(request)
      : await this.logReportsService.getMessageLogExportLink(request);
    // The parameter is added with a question mark, so the link must come without a query of its
    // own: "export/7" becomes "export/7?reportType=csv".
    return `${link}?reportType=csv`;
  }

  private offerDownload(file: Blob | string, fileName: string): void {
    // The handler captures this file and name, so a later export can't change what this button
    // downloads.
    this.downloadToastId = this.toastNotificationsService.openSuccess('Your report is ready!', {
      preventAutoclose: true,
      action: { label: 'Download', handler: () => void this.download(file, fileName) },
    });
  }

  private async download(file: Blob | string, fileName: string): Promise<void> {
    this.analyticsService.sendEvent('Reports_Export_Download', this.analyticsScreen.value);
    // A Blob and a link take the same path here. A false result means the file couldn't be read,
    // and the user gets the message for the code "unknown".
    const isRead = await this.fileLoader.download(file, { withAuth: true, fileName });
    if (!isRead) this.toastNotificationsService.openError(getExportErrorMessage('unknown'));
  }

  private reportFailure(error: unknown): void {
    console.error('[ReportExportService.export]:', toLoggedError(error));
    const code = getExportErrorCode(error);
    // The code is sent as JSON, so a text code such as unknown arrives with its quotation marks.
    const value = JSON.stringify(code);
    this.analyticsService.sendEvent('Reports_Export_Error', this.analyticsScreen.value, { value });
    this.toastNotificationsService.openError(getExportErrorMessage(code));
  }
}
