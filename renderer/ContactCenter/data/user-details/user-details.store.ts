import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { UserDetails } from './user-details.model';

export type UserDetailsState = {
  /** Whether a user's details are loading. The keys are user guids. */
  detailsLoading: Record<string, boolean>;
};

@Service()
export class UserDetailsStore extends BaseEntityStore<UserDetails, UserDetailsState> {
  constructor() {
    super({ detailsLoading: {} }, { name: 'user-details', idKey: 'userGuid' });
  }
}
