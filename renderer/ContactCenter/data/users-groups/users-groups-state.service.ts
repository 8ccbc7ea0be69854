/*
 * Reloads the workgroups into their store without a loading indication, for views that already
 * show them.
 */
import { inject, Service } from '@angular/core';
import { UsersGroupsStateStore } from './users-groups-state.store';

@Service()
export class UsersGroupsStateService {
  private readonly usersGroupsStateStore = inject(UsersGroupsStateStore);

  async refresh(): Promise<void> {
    await this.usersGroupsStateStore.load({ skipLoadingIndication: true });
  }
}
