import { inject, Service } from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';

/**
 * Warns that a request without an answer may have changed the password. The warning stays when the
 * user closes the dialog, so the dialog can't remember it.
 */
@Service()
export class UnconfirmedPasswordWarning {
  private readonly toast = inject(ToastNotificationsService);
  private toastId?: string;

  open(): void {
    this.close();
    this.toastId = this.toast.openWarning(
      'The service did not answer, and your password may have changed already. Try the new one at your next login',
      { preventAutoclose: true },
    );
  }

  close(): void {
    if (this.toastId) this.toast.close(this.toastId);
  }
}
