import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { ActiveStatus } from './main-status.model';

export type UserStatus = ActiveStatus & { userGuid: string };

/** The active statuses of all users for whom an event has arrived. */
@Service()
export class ActiveStatusesStore extends BaseEntityStore<UserStatus> {
  constructor() {
    super({}, { name: 'active-statuses', idKey: 'userGuid' });
  }
}
