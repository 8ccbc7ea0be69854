import { inject, Service } from '@angular/core';
import type { ToastResult } from './toast.model';
import { ToastNotificationsStore } from './toast-notifications.store';

/** Removes toasts, immediately or after their time in view, and calls their `closed`. */
@Service()
export class ToastAutoDeleteService {
  private readonly DEFAULT_DURATION_IN_MS = 5000;
  private readonly toastNotificationsStore = inject(ToastNotificationsStore);
  private readonly timers = new Map<string, ReturnType<typeof setTimeout>>();

  setAutoDelete(id: string, result: ToastResult): void {
    this.setTimer(id, () => this.hide(id, result));
  }

  /** Lets others pass a toast that stays, once it has been in view for its time. */
  setGivingWay(id: string): void {
    this.setTimer(id, () => this.toastNotificationsStore.update(id, { givesWay: true }));
  }

  /** Stops the time of a toast that is no longer in view. */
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

  private setTimer(id: string, end: () => void): void {
    this.cancelTimer(id);
    this.timers.set(id, setTimeout(end, this.DEFAULT_DURATION_IN_MS));
  }
}
