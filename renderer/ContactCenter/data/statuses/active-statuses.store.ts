import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { ActiveStatus } from './main-status.model';

export type UserStatus = ActiveStatus & { userGuid: string };

/** The active status of each user, as far as an event has brought it. */
@Service()
export class ActiveStatusesStore extends BaseEntityStore<UserStatus> {
  constructor() {
    super({}, { name: 'active-statuses', idKey: 'userGuid' });
  }
}
