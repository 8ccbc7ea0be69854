import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '../store/base-query-entity';
import { byPriority, type ToastItem } from './toast.model';
import { ToastNotificationsStore } from './toast-notifications.store';

@Service()
export class ToastNotificationsQuery extends BaseQueryEntity<ToastItem> {
  constructor() {
    super(inject(ToastNotificationsStore), () => true, { sortBy: byPriority });
  }
}
