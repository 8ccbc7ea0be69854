import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { sleep } from '@core/utils/async-utils.model';
import { TaskQueues } from '@core/utils/task-queues.model';
import { firstValueFrom } from 'rxjs';
import { UsersQuery } from '../users/users.query';
import { ActiveStatusesApiService } from './active-statuses-api.service';
import { ActiveStatusesStore } from './active-statuses.store';
import type { ActiveStatus } from './main-status.model';

/** Each change waits for the response to the previous change, but not longer than this. */
const ANSWER_TIMEOUT_MS = 10_000;

@Service()
export class ActiveStatusesService {
  private readonly activeStatusesApiService = inject(ActiveStatusesApiService);
  private readonly activeStatusesStore = inject(ActiveStatusesStore);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly usersQuery = inject(UsersQuery);
  /** Sends a user's changes one at a time, so that they reach the backend in the right order. */
  private readonly changeQueues = new TaskQueues<string>();

  /**
   * Changes the status of the user with this guid. Without a guid, changes the signed-in user's
   * status.
   */
  async toggleMain(...args: [statusId: string] | [userGuid: string, statusId: string]) {
    const [userGuid, statusId] =
      args.length === 2 ? args : [await firstValueFrom(this.usersQuery.currentUserGuid$), args[0]];
    await this.updateMain(userGuid, statusId);
  }

  /** Never throws. Shows an error only if the signed-in user's own status couldn't be changed. */
  updateMain(userGuid: string, statusId: string): Promise<void> {
    const send = () => Promise.race([this.sendMain(userGuid, statusId), sleep(ANSWER_TIMEOUT_MS)]);
    return this.changeQueues.run(userGuid, send);
  }

  private async sendMain(userGuid: string, statusId: string): Promise<void> {
    try {
      const newStatus = await this.activeStatusesApiService.updateMain(userGuid, statusId);
      if (!newStatus || this.isOutdated(userGuid, newStatus)) return;
      // Sets `innerPresence` even if it is missing. Otherwise, the store would keep the old value.
      const { innerPresence } = newStatus;
      this.activeStatusesStore.upsertMany([{ ...newStatus, innerPresence, userGuid }]);
    } catch (error) {
      console.error('[ActiveStatusesService.sendMain]:', toLoggedError(error));
      this.activeStatusesStore.setError(error);
      const currentUserGuid = await firstValueFrom(this.usersQuery.currentUserGuid$);
      // The change may have succeeded although its response was lost.
      const hasChangedAnyway = this.activeStatusesStore.getEntity(userGuid)?.id === statusId;
      if (userGuid === currentUserGuid && !hasChangedAnyway) {
        this.toastNotificationsService.openDefaultError();
      }
    }
  }

  /** A slow response can be older than the status in the store. */
  private isOutdated(userGuid: string, { lastChange }: ActiveStatus): boolean {
    const storedStatus = this.activeStatusesStore.getEntity(userGuid);
    return storedStatus !== undefined && new Date(lastChange) < new Date(storedStatus.lastChange);
  }
}
