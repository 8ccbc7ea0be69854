/*
 * Sends onboarding events and page views through the general analytics service, filling in the
 * screen name so that callers don't have to.
 */
import { inject, Service } from '@angular/core';
import {
  type AnalyticsEventName,
  AnalyticsScreenName,
  AnalyticsTabName,
} from '@core/analytics/analytics-names.model';
import { AnalyticsService } from '@core/analytics/analytics.service';

@Service()
export class OnboardingAnalyticsService {
  private readonly analyticsService = inject(AnalyticsService);

  /**
   * The type accepts only names that start with `Onb_`, so other events fail to compile.
   */
  sendEvent(name: Extract<AnalyticsEventName, `Onb_${string}`>): void {
    this.analyticsService.sendEvent(name, AnalyticsScreenName.Onboarding, {
      Tab: AnalyticsTabName.Onboarding,
    });
  }

  sendPageView(): void {
    this.analyticsService.sendPageView(AnalyticsScreenName.Onboarding);
  }
}
