/*
 * Passes on the workgroups straight from the backend, without reading or filling the store that
 * the filter uses.
 */
import { inject, Service } from '@angular/core';
import type { UsersGroup } from './users-group.model';
import { UsersGroupsApiService } from './users-groups-api.service';

@Service()
export class UsersGroupsController {
  private readonly usersGroupsApiService = inject(UsersGroupsApiService);

  /** Sends a request each time. */
  getGroups(): Promise<UsersGroup[]> {
    return this.usersGroupsApiService.getAll();
  }
}
