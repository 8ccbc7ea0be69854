import { inject, Service } from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';

/**
 * Warns that the password may have changed even though the backend didn't respond. The warning
 * stays open after the dialog closes, until a password change succeeds.
 */
@Service()
export class UnconfirmedPasswordWarning {
  private readonly toast = inject(ToastNotificationsService);
  private toastId?: string;

  open(): void {
    this.close();
    this.toastId = this.toast.openWarning(
      "We couldn't confirm your password change. Next time you log in, try the new password first, then the old one.",
      { preventAutoclose: true },
    );
  }

  close(): void {
    if (this.toastId) this.toast.close(this.toastId);
  }
}
