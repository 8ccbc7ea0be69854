/*
 * Builds the analytics events of the dashboard. The specific methods choose a name and properties,
 * and all of them end in `sendEvent`, which adds the current screen.
 */
import { inject, Service } from '@angular/core';
import {
  type AnalyticsEventName,
  AnalyticsTabName,
  type ComposedEventName,
  superviseModeToEvent,
} from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import type { DashboardMode } from './dashboard-mode.model';

@Service({ autoProvided: false })
export class SupervisorDashboardAnalytics {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  /**
   * The other modes send nothing. The campaign event has no `Tab` property, unlike the one for the
   * statuses.
   */
  sendDashboardTabEvent(mode: DashboardMode): void {
    if (mode === 'outcamp') this.sendEvent('Page_View_SWS_Campaign');
    if (mode === 'statuses') this.sendTabEvent('Agent_Status');
  }

  sendTabEvent(name: AnalyticsEventName): void {
    this.sendEvent(name, { Tab: AnalyticsTabName.SWS });
  }

  sendSupervisorEvent(command: SessionSupervisionMode, dashboardMode: DashboardMode): void {
    // The mapping may give no event for a command, and then nothing is sent. Otherwise the name is
    // the mapped event followed by `_Call`.
    const event = superviseModeToEvent(command);
    const properties =
      dashboardMode === 'outcamp' ? { Tab: AnalyticsTabName.CampaignCalls } : undefined;
    if (event) this.sendEvent(`${event}_Call`, properties);
  }

  sendEvent(
    name: AnalyticsEventName | ComposedEventName,
    properties?: Record<string, string>,
  ): void {
    // The screen is read at the moment of sending, so it must be set before the first event.
    this.analyticsService.sendEvent(name, this.analyticsScreen.value, properties);
  }
}
