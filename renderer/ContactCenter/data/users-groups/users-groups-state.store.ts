/*
 * Stores the workgroups by `id` and indexes them by member. A load requests the whole list and
 * passes it to the store in one step.
 */
import { inject, Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { type LoadOptions, runLoad } from '@core/store/run-load';
import type { UsersGroup } from './users-group.model';
import { UsersGroupsApiService } from './users-groups-api.service';

@Service()
export class UsersGroupsStateStore extends BaseEntityStore<UsersGroup, object, UsersGroup['id']> {
  private readonly usersGroupsApiService = inject(UsersGroupsApiService);
  /**
   * A workgroup with the members 'ann' and 'bob' is found under both guids.
   */
  readonly byMember = this.index(({ members }) => members.map(({ userGuid }) => userGuid));

  constructor() {
    super({}, { name: 'users-groups', idKey: 'id' });
  }

  /** Loads the workgroups, even if they are already loaded. */
  load(options?: LoadOptions): Promise<boolean> {
    return runLoad(
      this,
      () => this.usersGroupsApiService.getAll(),
      (groups) => this.set(groups),
      options,
    );
  }
}
