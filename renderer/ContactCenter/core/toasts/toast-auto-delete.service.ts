import { inject, Service } from '@angular/core';
import type { ToastResult } from './toast.model';
import { ToastNotificationsStore } from './toast-notifications.store';

/** Removes toasts, either immediately or after 5 seconds, and calls their `closed` callback. */
@Service()
export class ToastAutoDeleteService {
  private readonly DEFAULT_DURATION_IN_MS = 5000;
  private readonly toastNotificationsStore = inject(ToastNotificationsStore);
  private readonly timers = new Map<string, ReturnType<typeof setTimeout>>();

  setAutoDelete(id: string, result: ToastResult): void {
    this.setTimer(id, () => this.hide(id, result));
  }

  /** Marks the toast as seen after 5 seconds, so that a new toast can then replace it. */
  markSeenLater(id: string): void {
    this.setTimer(id, () => this.toastNotificationsStore.update(id, { hasBeenSeen: true }));
  }

  /** Call this when another toast hides this one, because only visible time counts. */
  cancelTimer(id: string): void {
    clearTimeout(this.timers.get(id));
    this.timers.delete(id);
  }

  hide(id: string, result: ToastResult): void {
    const toast = this.toastNotificationsStore.getEntity(id);
    this.cancelTimer(id);
    this.toastNotificationsStore.remove(id);
    toast?.options?.closed?.(result);
  }

  private setTimer(id: string, callback: () => void): void {
    this.cancelTimer(id);
    this.timers.set(id, setTimeout(callback, this.DEFAULT_DURATION_IN_MS));
  }
}
