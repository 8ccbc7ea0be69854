/*
 * Tells the user and the analytics service about failed and slow report loads. A failure is
 * reported once per call, while the slow warning lives as long as its subscription.
 */
import { inject, Service } from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { hasExtensionsOnAllErrors } from '@core/http/graphql-errors.model';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { PayloadTooLargeError } from '@core/utils/api-errors.model';
import { Observable } from 'rxjs';

const FAILURE = 'Unexpected Report Execution Error';

/** Shows a toast and sends an analytics event when a report is slow or has failed. */
@Service()
export class ReportNoticesService {
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  reportFailure(error: unknown): void {
    console.error('[ReportLoader.load]:', toLoggedError(error));
    // Only the first error's message is used. If the error has another shape or the message is
    // missing, the event carries just the fixed text.
    const reason = hasExtensionsOnAllErrors(error) && error.response.errors[0]?.extensions?.message;
    this.analyticsService.sendEvent('Reports_Error', this.analyticsScreen.value, {
      err: reason ? `${FAILURE}: ${reason}` : FAILURE,
    });
    // This error gets its own text because the user can solve it by requesting less data.
    if (error instanceof PayloadTooLargeError) {
      this.toastNotificationsService.openError(
        'Request returned too much data to proceed. Try refining the filters or adjusting the time period to reduce the data',
      );
    } else this.toastNotificationsService.openDefaultError();
  }

  /** Subscribing shows a warning, and unsubscribing closes it. */
  showSlowLoadingWarning(): Observable<never> {
    // The observable never emits or completes, so the toast stays until the subscriber leaves.
    // Each subscription opens its own toast and closes exactly that one by its ID.
    return new Observable(() => {
      const warningId = this.toastNotificationsService.openWarning(
        'Loading is taking longer than expected. Please adjust filters to reduce table size or continue waiting.',
      );
      this.analyticsService.sendEvent('Reports_TimeoutWarning', this.analyticsScreen.value);
      const closeWarning = () => this.toastNotificationsService.close(warningId);
      return closeWarning;
    });
  }
}
