/*
 * Sends analytics events about clients, each with the current screen and the same Tab value.
 */
import { inject, Service } from '@angular/core';
import type { AnalyticsEventName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';

/** Reports what users do with the clients as a whole. */
@Service()
export class ContactsAnalytics {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  /**
   * The screen is read at the time of the call, so it's the one current at that moment.
   */
  send(name: AnalyticsEventName): void {
    this.analyticsService.sendEvent(name, this.analyticsScreen.value, { Tab: 'Clients' });
  }
}
