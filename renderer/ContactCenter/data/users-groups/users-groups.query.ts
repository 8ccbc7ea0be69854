/*
 * Reads workgroups from their store, and gives the base query the function that loads them.
 */
import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import type { Observable } from 'rxjs';
import type { UsersGroup } from './users-group.model';
import { UsersGroupsStateStore } from './users-groups-state.store';

@Service()
export class UsersGroupsQuery extends BaseQueryEntity<UsersGroup, object, UsersGroup['id']> {
  private readonly usersGroupsStateStore = inject(UsersGroupsStateStore);

  constructor() {
    // The field above can't be read before `super` returns, so the store is injected here as well.
    const store = inject(UsersGroupsStateStore);
    super(store, (options) => store.load(options));
  }

  selectByUser(userGuid: string): Observable<readonly UsersGroup[]> {
    return this.selectBy(this.usersGroupsStateStore.byMember, userGuid);
  }
}
