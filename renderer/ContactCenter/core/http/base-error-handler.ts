import { HttpErrorResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { SessionEndedError } from '../auth/session-ended.model';
import { ToastNotificationsService } from '../toasts/toast-notifications.service';
import { readErrorMessages } from './error-messages.model';

/**
 * The base class of services that show a toast when a request fails, and then rethrow the error.
 */
export abstract class BaseErrorHandler {
  protected readonly toast = inject(ToastNotificationsService);

  protected handleErrorResponse(error: unknown): void {
    if (error instanceof SessionEndedError) return;
    const response = error instanceof HttpErrorResponse ? error : null;
    const messages = readErrorMessages(response ? response.error : error);
    for (const message of messages) this.toast.openError(message);
    if (messages.length > 0) return;
    if (response?.status === 403) this.toast.openDefaultAccessError();
    else this.toast.openDefaultError();
  }
}
