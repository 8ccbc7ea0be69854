/*
 * Holds the open toasts by `id`; the toast service, the query and the timers share it.
 */
import { Service } from '@angular/core';
import { BaseEntityStore } from '../store/base-entity-store';
import type { ToastItem } from './toast.model';

@Service()
export class ToastNotificationsStore extends BaseEntityStore<ToastItem> {
  constructor() {
    super({ loading: false }, { name: 'toast-notifications', idKey: 'id' });
  }
}
