import { inject, Service } from '@angular/core';
import { type AnalyticsEventName, AnalyticsTabName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';

/** Sends analytics events about clients. Adds the name of the current screen to each event. */
@Service()
export class ClientAnalyticsService {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  sendEvent(name: AnalyticsEventName): void {
    const properties = { Tab: AnalyticsTabName.Clients };
    this.analyticsService.sendEvent(name, this.analyticsScreen.value, properties);
  }
}
