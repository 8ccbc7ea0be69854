import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '../store/base-query-entity';
import { findToastInFront, type ToastItem } from './toast.model';
import { ToastNotificationsStore } from './toast-notifications.store';

@Service()
export class ToastNotificationsQuery extends BaseQueryEntity<ToastItem> {
  readonly inFront$ = this.selectValue(() => findToastInFront(this.getAll()));

  constructor() {
    super(inject(ToastNotificationsStore), () => true);
  }
}
