import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { BaseErrorHandler } from '@core/http/base-error-handler';
import { toLoggedError } from '@core/http/logged-error.model';
import {
  hasErrorCode,
  isNoChanges,
  isSuccess,
  type OperationAnswer,
} from '@core/utils/operation-status.model';
import { Subject } from 'rxjs';
import type { BulkInviteAgent } from './bulk-invite.model';
import type { User } from './user.model';
import { UsersApiService } from './users-api.service';
import { UsersStore } from './users.store';

type UsersOperation<Data> = {
  send: () => Promise<OperationAnswer<Data>>;
  isAccepted?: typeof isSuccess;
  storeData?: (data: Data | undefined) => void;
};

/** Changes users in the backend, and then in the store. */
@Service()
export class UsersService extends BaseErrorHandler {
  private readonly usersApiService = inject(UsersApiService);
  private readonly usersStore = inject(UsersStore);

  private readonly missingRole = new Subject<void>();
  /** Emits when a role can't be assigned because it no longer exists. */
  readonly missingRole$ = this.missingRole.asObservable();

  changeRole(guids: string[], roleId: string): Promise<OperationAnswer<User[]>> {
    return this.runOperation('UsersService.changeRole', guids, {
      send: async () => this.usersApiService.changeRole(await this.getIdFromGuidArr(guids), roleId),
      isAccepted: (status) => isSuccess(status) || isNoChanges(status),
      storeData: (users = []) => this.usersStore.upsertMany(users),
    });
  }

  deleteManyUsers(guids: string[], force = false): Promise<OperationAnswer> {
    return this.runOperation('UsersService.deleteManyUsers', guids, {
      send: async () =>
        this.usersApiService.deleteManyUsers(await this.getIdFromGuidArr(guids), force),
      storeData: () => this.usersStore.markDeleted(guids),
    });
  }

  deleteUser(guid: string, force = false): Promise<OperationAnswer> {
    return this.runOperation('UsersService.deleteUser', [guid], {
      send: async () => this.usersApiService.deleteUser(await this.getIdFromGuid(guid), force),
      storeData: () => this.usersStore.markDeleted([guid]),
    });
  }

  /** Asks the backend to send the user a password reset message. */
  resetPassword(guid: string): Promise<OperationAnswer> {
    return this.runOperation('UsersService.resetPassword', [guid], {
      send: async () => this.usersApiService.resetPassword(await this.getIdFromGuid(guid)),
    });
  }

  /** Throws if the password wasn't changed, so that callers don't have to check a status. */
  async replacePassword(guid: string, newPassword: string): Promise<void> {
    const answer = await this.runOperation('UsersService.replacePassword', [guid], {
      send: async () =>
        this.usersApiService.replacePassword(await this.getIdFromGuid(guid), newPassword),
    });
    if (!isSuccess(answer.status)) throw answer;
  }

  /**
   * Invites several agents at once. Writes the result to the store, even if the invitation fails.
   */
  async bulkInvite(agents: BulkInviteAgent[]): Promise<void> {
    this.usersStore.update({ bulkInviteInProgress: true });
    const bulkInviteResult = await this.usersApiService.bulkInvite(agents).catch((error) => {
      console.error('[UsersService.bulkInvite]:', toLoggedError(error));
      this.handleErrorResponse(error);
      return { type: 'error' as const };
    });
    this.usersStore.update({ bulkInviteInProgress: false, bulkInviteResult });
  }

  /**
   * Runs an operation that changes these users, and shows a toast if it fails. Until the response
   * arrives, the users' rows show that the operation is running. If the operation succeeds, passes
   * the data in the response to `storeData`.
   */
  async runOperation<Data>(
    logTag: string,
    guids: string[],
    { send, isAccepted = isSuccess, storeData }: UsersOperation<Data>,
  ): Promise<OperationAnswer<Data>> {
    this.setInProgress(guids);
    try {
      const answer = await send();
      if (isAccepted(answer.status)) storeData?.(answer.data);
      else this.handleRefusal(answer);
      return answer;
    } catch (error) {
      console.error(`[${logTag}]:`, toLoggedError(error));
      this.handleRefusal(error);
      throw error;
    } finally {
      this.unsetInProgress(guids);
    }
  }

  setActive(guid: string | null): void {
    this.usersStore.setActive(guid);
  }

  setProfile(guid: string, profile: Partial<User>): void {
    this.usersStore.upsert(guid, profile);
  }

  setInProgress(guids: readonly string[]): void {
    this.markProgress(guids, true);
  }

  unsetInProgress(guids: readonly string[]): void {
    this.markProgress(guids, false);
  }

  async getIdFromGuid(guid: string): Promise<string> {
    if (this.usersStore.getCount() === 0) await this.usersStore.init();
    const user = this.usersStore.getEntity(guid);
    if (!user) throw new Error(`user not found by guid ${guid}`);
    return String(user.id);
  }

  async getIdFromGuidArr(guids: readonly string[]): Promise<string[]> {
    const ids: string[] = [];
    for (const guid of guids) ids.push(await this.getIdFromGuid(guid));
    return ids;
  }

  private handleRefusal(refusal: unknown): void {
    this.handleErrorResponse(refusal);
    const body: unknown = refusal instanceof HttpErrorResponse ? refusal.error : refusal;
    if (hasErrorCode(body, 'RoleNotFound')) this.missingRole.next();
  }

  private markProgress(guids: readonly string[], isInProgress: boolean): void {
    const marks = Object.fromEntries(guids.map((guid) => [guid, isInProgress]));
    this.usersStore.update(({ inProgress }) => ({ inProgress: { ...inProgress, ...marks } }));
  }
}
