import { inject, Service } from '@angular/core';
import { type AnalyticsEventName, AnalyticsTabName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';

/** Reports what is done on the contact card, whichever page shows it. */
@Service()
export class ClientAnalyticsService {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  sendEvent(name: AnalyticsEventName): void {
    const properties = { Tab: AnalyticsTabName.Clients };
    this.analyticsService.sendEvent(name, this.analyticsScreen.value, properties);
  }
}
