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

/** After this time a choice without an answer no longer holds back the next one. */
const LONGEST_TURN_MS = 10_000;

@Service()
export class ActiveStatusesService {
  private readonly activeStatusesApiService = inject(ActiveStatusesApiService);
  private readonly activeStatusesStore = inject(ActiveStatusesStore);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly usersQuery = inject(UsersQuery);
  /** On a slow line the service could otherwise get the last choice first, and end with another. */
  private readonly changes = new TaskQueues<string>();

  /** Changes the status of the signed-in user unless another guid is given. */
  async toggleMain(...args: [statusId: string] | [userGuid: string, statusId: string]) {
    const [userGuid, statusId] =
      args.length === 2 ? args : [await firstValueFrom(this.usersQuery.currentUserGuid$), args[0]];
    await this.updateMain(userGuid, statusId);
  }

  /** Never throws. Users hear of a failure with their own status, which they may not look at. */
  updateMain(userGuid: string, statusId: string): Promise<void> {
    const send = () => Promise.race([this.sendMain(userGuid, statusId), sleep(LONGEST_TURN_MS)]);
    return this.changes.run(userGuid, send);
  }

  private async sendMain(userGuid: string, statusId: string): Promise<void> {
    try {
      const status = await this.activeStatusesApiService.updateMain(userGuid, statusId);
      if (!status || this.isOutdated(userGuid, status)) return;
      this.activeStatusesStore.upsertMany([{ innerPresence: undefined, ...status, userGuid }]);
    } catch (error) {
      console.error('[ActiveStatusesService.sendMain]:', toLoggedError(error));
      this.activeStatusesStore.setError(error);
      const isOwn = userGuid === (await firstValueFrom(this.usersQuery.currentUserGuid$));
      // After a lost answer, the status may have changed all the same.
      const hasChanged = this.activeStatusesStore.getEntity(userGuid)?.id === statusId;
      if (isOwn && !hasChanged) this.toastNotificationsService.openDefaultError();
    }
  }

  /** A slow answer comes after the status that the user has chosen since. */
  private isOutdated(userGuid: string, { lastChange }: ActiveStatus): boolean {
    const stored = this.activeStatusesStore.getEntity(userGuid);
    return stored !== undefined && new Date(lastChange) < new Date(stored.lastChange);
  }
}
