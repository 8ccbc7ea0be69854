/*
 * Gives subclasses one path for sending events: they pass a name and optional properties to send,
 * which adds the screen and hands all three to the analytics service.
 */
import { inject, Injectable } from '@angular/core';
import type { EventProperties } from '@core/analytics/analytics-config.model';
import type { AnalyticsEventName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';

/** Sends analytics events that include the name of the current screen. */
@Injectable()
export abstract class DialerEvents {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  protected send(name: AnalyticsEventName, properties?: EventProperties): void {
    // Reads the screen at each call, so a long-lived subclass doesn't keep reporting an old one.
    this.analyticsService.sendEvent(name, this.analyticsScreen.value, properties);
  }
}
