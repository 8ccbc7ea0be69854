import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { ActiveStatus } from './main-status.model';

export type UserStatus = ActiveStatus & { userGuid: string };

/** The present status of every user of whom an event has told. */
@Service()
export class ActiveStatusesStore extends BaseEntityStore<UserStatus> {
  constructor() {
    super({}, { name: 'active-statuses', idKey: 'userGuid' });
  }
}
