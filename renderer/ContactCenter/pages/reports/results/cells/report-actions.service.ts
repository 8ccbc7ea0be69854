import { inject, Service } from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';

type ReportAction =
  'CopyTraceID' | 'ViewAttachments' | 'ViewMessage' | 'ViewNote' | 'ViewWorkgroup';

/** Sends analytics events about the user's actions in the cells of a report. */
@Service()
export class ReportActions {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  send(action: ReportAction): void {
    this.analyticsService.sendEvent(`Reports_Action_${action}`, this.analyticsScreen.value);
  }
}
