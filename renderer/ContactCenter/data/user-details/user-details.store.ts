import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { UserDetails } from './user-details.model';

export type UserDetailsState = {
  /** Whether the details of a user are loading, by user guid. */
  detailsLoading: Record<string, boolean>;
};

@Service()
export class UserDetailsStore extends BaseEntityStore<UserDetails, UserDetailsState> {
  constructor() {
    super({ detailsLoading: {} }, { name: 'user-details', idKey: 'userGuid' });
  }
}
