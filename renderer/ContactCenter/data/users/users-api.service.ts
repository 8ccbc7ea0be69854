import { Service } from '@angular/core';
import { authorized, RestApiService } from '@core/http/rest-api.service';
import { singleFlight } from '@core/utils/async-utils.model';
import type { OperationAnswer } from '@core/utils/operation-status.model';
import {
  type BulkInviteAgent,
  type BulkInviteResult,
  mapBulkInviteAnswer,
  mapBulkInviteFailure,
} from './bulk-invite.model';
import type { User } from './user.model';

/** `userId` is the user's numeric `id`, written as a string. */
export abstract class UsersApiService {
  abstract getAll(withDeleted?: boolean): Promise<User[]>;
  abstract changeRole(userIds: string[], roleId: string): Promise<OperationAnswer<User[]>>;
  abstract deleteManyUsers(userIds: string[], force?: boolean): Promise<OperationAnswer>;
  abstract deleteUser(userId: string, force?: boolean): Promise<OperationAnswer>;
  abstract resetPassword(userId: string): Promise<OperationAnswer>;
  abstract replacePassword(userId: string, newPassword: string): Promise<OperationAnswer>;
  abstract bulkInvite(agents: BulkInviteAgent[]): Promise<BulkInviteResult>;
}

@Service({ autoProvided: false })
export class HttpUsersApiService extends RestApiService implements UsersApiService {
  protected readonly serviceLogName = 'UsersApiService';

  /** If a request is already running, returns its response, even if `withDeleted` differs. */
  @singleFlight()
  getAll(withDeleted = false): Promise<User[]> {
    return this.send('getAll', 'GET', ['getUsersUrl'], {
      params: withDeleted ? { withDeleted } : {},
    });
  }

  changeRole(userId: string[], roleId: string): Promise<OperationAnswer<User[]>> {
    return this.send('changeRole', 'POST', ['getUsersUrl', 'operation', 'changeRole'], {
      body: { userId, roleId },
    });
  }

  deleteManyUsers(userId: string[], force = false): Promise<OperationAnswer> {
    return this.send('deleteManyUsers', 'POST', ['getUsersUrl', 'operation', 'deleteUsers'], {
      body: { userId },
      params: { force },
    });
  }

  deleteUser(userId: string, forceDelete = false): Promise<OperationAnswer> {
    return this.send('deleteUser', 'DELETE', ['getUsersUrl', userId], { params: { forceDelete } });
  }

  resetPassword(userId: string): Promise<OperationAnswer> {
    return this.send('resetPassword', 'POST', ['getUsersUrl', userId, 'resetPassword'], {
      body: null,
    });
  }

  replacePassword(userId: string, newPassword: string): Promise<OperationAnswer> {
    return this.send('replacePassword', 'POST', ['getUsersUrl', userId, 'replacePassword'], {
      body: { newPassword },
    });
  }

  bulkInvite(agents: BulkInviteAgent[]): Promise<BulkInviteResult> {
    const options = { ...authorized, observe: 'response', responseType: 'blob' } as const;
    return this.sendTo('bulkInvite', ['getUsersUrl', 'operation', 'bulk', 'invite'], (url) =>
      this.$http.post(url, { agents }, options),
    ).then(mapBulkInviteAnswer, mapBulkInviteFailure);
  }
}
