/*
 * Sends the picker's toggle, apply and cancel actions as analytics events, each with the screen
 * value read at that moment.
 */
import { inject, Service } from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import type { DateRangeSelection } from './date-range-picker.model';

@Service({ autoProvided: false })
export class DateRangePickerAnalyticsService {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  sendFullDayToggleEvent(value: boolean): void {
    this.analyticsService.sendEvent('Period_Toggle_FullDay', this.analyticsScreen.value, { value });
  }

  sendApplyEvent({ periodId }: DateRangeSelection): void {
    // Editing dates clears `periodId`, so a preset that the user has adjusted counts as "manual",
    // while an untouched "all-time" is sent as `preset "all-time"`.
    const value = periodId ? `preset "${periodId}"` : 'manual';
    this.analyticsService.sendEvent('Period_Apply', this.analyticsScreen.value, { value });
  }

  sendCancelEvent(): void {
    this.analyticsService.sendEvent('Period_Cancel', this.analyticsScreen.value);
  }
}
