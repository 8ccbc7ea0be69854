import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { ActiveStatus } from './main-status.model';

export type UserStatus = ActiveStatus & { userGuid: string };

/** The active statuses of users. A user is missing until an event with their status has arrived. */
@Service()
export class ActiveStatusesStore extends BaseEntityStore<UserStatus> {
  constructor() {
    super({}, { name: 'active-statuses', idKey: 'userGuid' });
  }
}
