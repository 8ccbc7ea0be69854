import { inject, Service } from '@angular/core';
import { UsersQuery } from '../users/users.query';
import { firstValueFrom } from 'rxjs';
import { ActiveStatusesApiService } from './active-statuses-api.service';
import { ActiveStatusesStore } from './active-statuses.store';

@Service()
export class ActiveStatusesService {
  private readonly activeStatusesApiService = inject(ActiveStatusesApiService);
  private readonly activeStatusesStore = inject(ActiveStatusesStore);
  private readonly usersQuery = inject(UsersQuery);

  /** Changes the status of the signed-in user unless another guid is given. */
  async toggleMain(...args: [statusId: string] | [userGuid: string, statusId: string]) {
    const [userGuid, statusId] =
      args.length === 2 ? args : [await firstValueFrom(this.usersQuery.currentUserGuid$), args[0]];
    await this.updateMain(userGuid, statusId);
  }

  /** Never throws: the user sees by the status itself whether it has changed. */
  async updateMain(userGuid: string, statusId: string): Promise<void> {
    try {
      const status = await this.activeStatusesApiService.updateMain(userGuid, statusId);
      if (!status) return;
      this.activeStatusesStore.upsertMany([{ innerPresence: undefined, ...status, userGuid }]);
    } catch (error) {
      console.error('[ActiveStatusesService.updateMain]:', error);
      this.activeStatusesStore.setError(error);
    }
  }
}
