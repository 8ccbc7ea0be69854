/*
 * Derives the visible toast from the stored toasts with `findVisibleToast`, so the choice follows
 * from the store's content and isn't kept there itself.
 */
import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '../store/base-query-entity';
import { findVisibleToast, type ToastItem } from './toast.model';
import { ToastNotificationsStore } from './toast-notifications.store';

@Service()
export class ToastNotificationsQuery extends BaseQueryEntity<ToastItem> {
  readonly visibleToast$ = this.selectValue(() => findVisibleToast(this.getAll()));

  constructor() {
    super(inject(ToastNotificationsStore), () => true);
  }
}
