/*
 * Reads and changes user details over HTTP, behind an abstract class that serves as the contract.
 * Methods for a chosen user add the ID to the users address, while the profile methods use a
 * separate address and take no ID. Bulk methods send their IDs in the body instead. Only
 * `loadAssociations` shares running requests; the others send one for each call.
 */
import { Service } from '@angular/core';
import { type RestAddress, RestApiService } from '@core/http/rest-api.service';
import { SharedTasks } from '@core/utils/task-queues.model';
import type { OperationAnswer } from '@core/utils/operation-status.model';
import type {
  NumbersAssignment,
  NumbersOperationType,
  PasswordUpdate,
  UserAccess,
  UserDetailsAnswer,
  UserDetailsUpdate,
} from './user-details.model';

/** `userId` is the user's numeric `id`, written as a string. */
export abstract class UserDetailsApiService {
  abstract loadDetails(userId: string): Promise<UserDetailsAnswer>;
  abstract loadFullProfile(): Promise<UserDetailsAnswer>;
  abstract loadAssociations(userIds: string[]): Promise<UserAccess[]>;
  abstract makeNumbersOperation(
    userIds: string[],
    numbers: NumbersAssignment,
    type: NumbersOperationType,
  ): Promise<OperationAnswer<UserAccess[]>>;
  abstract putDetails(userId: string, update: UserDetailsUpdate): Promise<UserDetailsOperation>;
  abstract putFullProfile(update: UserDetailsUpdate): Promise<UserDetailsOperation>;
  abstract createUser(update: UserDetailsUpdate): Promise<UserDetailsOperation>;
  abstract updatePassword(body: PasswordUpdate): Promise<OperationAnswer>;
}

/**
 * The answer is partial, so a section may be absent. `mergeUserDetails` accepts this form and
 * falls back to the stored details.
 */
export type UserDetailsOperation = OperationAnswer<Partial<UserDetailsAnswer>>;

@Service({ autoProvided: false })
export class HttpUserDetailsApiService extends RestApiService implements UserDetailsApiService {
  protected readonly serviceLogName = 'UserDetailsApiService';
  /**
   * Belongs to this instance, so only calls made through the same service object can share a
   * request.
   */
  private readonly associationLoads = new SharedTasks<string, UserAccess[]>();

  loadDetails(userId: string): Promise<UserDetailsAnswer> {
    return this.send('loadDetails', 'GET', ['getUsersUrl', userId]);
  }

  loadFullProfile(): Promise<UserDetailsAnswer> {
    return this.send('loadFullProfile', 'GET', ['getProfileUrl']);
  }

  /**
   * If a request for the same users is already running, returns its response instead of sending
   * another one.
   */
  loadAssociations(userIds: string[]): Promise<UserAccess[]> {
    // `toSorted` returns a copy, so the caller's array keeps its order. The IDs are compared as
    // text, which puts '10' before '9'. That is enough here, because the order only has to be the
    // same each time.
    const sortedIds = userIds.toSorted();
    const address: RestAddress = ['getUsersUrl', 'operation', 'getAccessSettings'];
    // Both ['9', '10'] and ['10', '9'] give '10_9'. Duplicates are kept, so ['9', '9'] gives '9_9'
    // and does not share a request with ['9'].
    const requestKey = sortedIds.join('_');
    return this.associationLoads.run(requestKey, () =>
      this.send('loadAssociations', 'POST', address, { body: sortedIds }),
    );
  }

  /**
   * `userId` holds an array despite its singular name. The shorthand below makes it a key of the
   * request body, so renaming the parameter would change what is sent.
   */
  makeNumbersOperation(
    userId: string[],
    numbers: NumbersAssignment,
    type: NumbersOperationType,
  ): Promise<OperationAnswer<UserAccess[]>> {
    const address: RestAddress = ['getUsersUrl', 'operation', 'assignNumbers'];
    return this.send('makeNumbersOperation', 'POST', address, { body: { userId, numbers, type } });
  }

  putDetails(userId: string, body: UserDetailsUpdate): Promise<UserDetailsOperation> {
    return this.send('putDetails', 'PUT', ['getUsersUrl', userId], { body });
  }

  putFullProfile(body: UserDetailsUpdate): Promise<UserDetailsOperation> {
    return this.send('putFullProfile', 'PUT', ['getProfileUrl'], { body });
  }

  createUser(body: UserDetailsUpdate): Promise<UserDetailsOperation> {
    return this.send('createUser', 'POST', ['getUsersUrl'], { body });
  }

  updatePassword(body: PasswordUpdate): Promise<OperationAnswer> {
    return this.send('updatePassword', 'POST', ['getProfileUrl', 'setpassword'], { body });
  }
}
