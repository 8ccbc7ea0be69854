import { inject, Service } from '@angular/core';
import type { ToastResult } from './toast.model';
import { ToastNotificationsStore } from './toast-notifications.store';

/** Removes toasts, immediately or after a delay, and calls their `closed`. */
@Service()
export class ToastAutoDeleteService {
  private readonly DEFAULT_DURATION_IN_MS = 5000;
  private readonly toastNotificationsStore = inject(ToastNotificationsStore);
  private readonly deletionTimers = new Map<string, ReturnType<typeof setTimeout>>();

  setAutoDelete(id: string, result: ToastResult): void {
    this.cancelAutoDelete(id);
    const timer = setTimeout(() => this.hide(id, result), this.DEFAULT_DURATION_IN_MS);
    this.deletionTimers.set(id, timer);
  }

  cancelAutoDelete(id: string): void {
    clearTimeout(this.deletionTimers.get(id));
    this.deletionTimers.delete(id);
  }

  hide(id: string, result: ToastResult): void {
    const toast = this.toastNotificationsStore.getEntity(id);
    this.cancelAutoDelete(id);
    this.toastNotificationsStore.remove(id);
    toast?.options?.closed?.(result);
  }
}
