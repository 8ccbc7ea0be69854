import { inject, Service } from '@angular/core';
import { randomGuid } from '../utils/guid-utils.model';
import { NotificationTexts } from './notification-texts.model';
import type { ToastKind, ToastOptions } from './toast.model';
import { ToastNotificationsStore } from './toast-notifications.store';

/** Shows toasts. To close a toast, pass the id that was returned when the toast was opened. */
@Service()
export class ToastNotificationsService {
  private readonly toastNotificationsStore = inject(ToastNotificationsStore);

  openInfo(message: string, options?: ToastOptions): string {
    return this.open(message, 'info', options);
  }

  openSuccess(message: string, options?: ToastOptions): string {
    return this.open(message, 'success', options);
  }

  openWarning(message: string, options?: ToastOptions): string {
    return this.open(message, 'warning', options);
  }

  openError(message: string, options?: ToastOptions): string {
    return this.open(message, 'error', options);
  }

  openDefaultChangesError(): string {
    return this.openError(NotificationTexts.changesError);
  }

  openDefaultAccessError(): string {
    return this.openError(NotificationTexts.accessError);
  }

  /** Shows a general error, unless another toast already explains the failure. */
  openDefaultError(): void {
    const toasts = this.toastNotificationsStore.getAll();
    if (toasts.some(({ options }) => options?.explainsFailures)) return;
    this.openError(NotificationTexts.error);
  }

  open(message: string, kind: ToastKind, options?: ToastOptions): string {
    const id = randomGuid();
    this.toastNotificationsStore.add({ id, kind, message, options });
    return id;
  }

  /** Removes the toast without calling its `closed` callback. */
  close(id: string): void {
    this.toastNotificationsStore.remove(id);
  }
}
