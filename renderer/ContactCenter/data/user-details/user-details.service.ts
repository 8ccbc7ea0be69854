import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { BaseErrorHandler } from '@core/http/base-error-handler';
import { toLoggedError } from '@core/http/logged-error.model';
import { sendOrFindAfterLostAnswer, waitForAnswer } from '@core/http/lost-answer.model';
import { transaction } from '@core/store/transaction';
import { singleFlight } from '@core/utils/async-utils.model';
import { isNotFail, type OperationAnswer } from '@core/utils/operation-status.model';
import { SharedTasks } from '@core/utils/task-queues.model';
import { firstValueFrom } from 'rxjs';
import { UsersApiService } from '../users/users-api.service';
import { UsersService } from '../users/users.service';
import { UsersStore } from '../users/users.store';
import { UserDetailsApiService, type UserDetailsOperation } from './user-details-api.service';
import {
  mergeUserDetails,
  type NumbersAssignment,
  type NumbersOperationType,
  type PasswordUpdate,
  type UserAccess,
  type UserDetails,
  type UserDetailsAnswer,
  type UserDetailsUpdate,
} from './user-details.model';
import { UserDetailsStore } from './user-details.store';

/** The timeout for each request that checks whether a new user was created. */
const CHECK_TIMEOUT_MS = 10_000;

/** Applies the user's changes to the stored details, which may be newer than those in the form. */
export type ApplyChanges = (storedDetails: UserDetailsAnswer) => UserDetailsUpdate;

/** Loads and saves user details that the list of users doesn't contain. */
@Service()
export class UserDetailsService extends BaseErrorHandler {
  private readonly userDetailsApiService = inject(UserDetailsApiService);
  private readonly userDetailsStore = inject(UserDetailsStore);
  private readonly usersApiService = inject(UsersApiService);
  private readonly usersService = inject(UsersService);
  private readonly usersStore = inject(UsersStore);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly loads = new SharedTasks<string, UserDetails>();

  /** If the user's details are already being loaded, returns the response to that request. */
  loadDetails(guid: string): Promise<UserDetails> {
    return this.loads.run(guid, () => this.fetchDetails(guid));
  }

  /** Loads the signed-in user's details. If that fails, shows an error and returns undefined. */
  @singleFlight()
  async loadFullProfile(): Promise<UserDetails | undefined> {
    const request = this.userDetailsApiService.loadFullProfile();
    const guids = [await firstValueFrom(this.configStateQuery.$userGuid)];
    this.usersService.setInProgress(guids);
    try {
      return this.store(await request);
    } catch (error) {
      console.error('[UserDetailsService.loadFullProfile]:', toLoggedError(error));
      this.handleErrorResponse(error);
      return undefined;
    } finally {
      this.usersService.unsetInProgress(guids);
    }
  }

  /** Loads the users' access to business numbers. */
  async loadAssociations(guids: string[]): Promise<UserAccess[]> {
    try {
      const ids = await this.usersService.getIdFromGuidArr(guids);
      const associations = await this.userDetailsApiService.loadAssociations(ids);
      this.applyAccess(associations);
      return associations;
    } catch (error) {
      console.error('[UserDetailsService.loadAssociations]:', toLoggedError(error));
      this.handleErrorResponse(error);
      throw error;
    }
  }

  assignNumbers(
    guids: string[],
    numbers: NumbersAssignment,
    type: NumbersOperationType,
  ): Promise<OperationAnswer<UserAccess[]>> {
    return this.usersService.runOperation('UserDetailsService.assignNumbers', guids, {
      send: async () => {
        const ids = await this.usersService.getIdFromGuidArr(guids);
        return this.userDetailsApiService.makeNumbersOperation(ids, numbers, type);
      },
      isAccepted: isNotFail,
      storeData: (associations) => this.applyAccess(associations),
    });
  }

  /** Like `putDetails`, but for the signed-in user. */
  async putProfile(applyChanges: ApplyChanges): Promise<UserDetailsOperation> {
    const guid = await firstValueFrom(this.configStateQuery.$userGuid);
    return this.save('putProfile', [guid], async () => {
      const storedDetails = await this.userDetailsApiService.loadFullProfile();
      return this.userDetailsApiService.putFullProfile(applyChanges(storedDetails));
    });
  }

  /**
   * Loads the current details, applies the user's changes to them and saves the result. Saves
   * nothing if loading fails.
   */
  putDetails(guid: string, applyChanges: ApplyChanges): Promise<UserDetailsOperation> {
    return this.save('putDetails', [guid], async () => {
      const id = await this.usersService.getIdFromGuid(guid);
      const storedDetails = await this.userDetailsApiService.loadDetails(id);
      return this.userDetailsApiService.putDetails(id, applyChanges(storedDetails));
    });
  }

  createUser(update: UserDetailsUpdate): Promise<UserDetailsOperation> {
    const existingGuids = new Set(this.usersStore.getAll().map(({ userGuid }) => userGuid));
    return this.save(
      'createUser',
      [],
      () => this.userDetailsApiService.createUser(update),
      // If this check fails too, the user sees the error of the lost response.
      () => this.findCreatedUser(update, existingGuids).catch(() => undefined),
    );
  }

  /**
   * Doesn't show errors. The caller has to show them, because a wrong current password is marked in
   * the form.
   */
  updatePassword(body: PasswordUpdate): Promise<OperationAnswer> {
    return this.userDetailsApiService.updatePassword(body);
  }

  /** Finds the new user by email address, because no two users can have the same one. */
  private async findCreatedUser(
    { profile }: UserDetailsUpdate,
    existingGuids: ReadonlySet<string>,
  ): Promise<UserDetailsOperation | undefined> {
    const newEmail = profile.email?.toLowerCase();
    const users = await waitForAnswer(this.usersApiService.getAll(), CHECK_TIMEOUT_MS);
    const user = users.find(
      ({ userGuid, email }) => !existingGuids.has(userGuid) && email.toLowerCase() === newEmail,
    );
    if (!user) return undefined;
    const details = this.userDetailsApiService.loadDetails(String(user.id));
    return { status: 'crd', data: await waitForAnswer(details, CHECK_TIMEOUT_MS) };
  }

  private async fetchDetails(guid: string): Promise<UserDetails> {
    this.markLoading(guid, true);
    try {
      const id = await this.usersService.getIdFromGuid(guid);
      return this.store(await this.userDetailsApiService.loadDetails(id));
    } catch (error) {
      console.error('[UserDetailsService.loadDetails]:', toLoggedError(error));
      this.handleErrorResponse(error);
      throw error;
    } finally {
      this.markLoading(guid, false);
    }
  }

  private store(answer: UserDetailsAnswer): UserDetails {
    const { id, userGuid } = answer.profile;
    const details: UserDetails = { ...answer, id, userGuid };
    this.userDetailsStore.upsert(userGuid, details);
    return details;
  }

  private markLoading(guid: string, isLoading: boolean): void {
    this.userDetailsStore.update(({ detailsLoading }) => ({
      detailsLoading: { ...detailsLoading, [guid]: isLoading },
    }));
  }

  private applyAccess(associations: UserAccess[] = []): void {
    transaction(() => {
      for (const { userGuid, access_settings } of associations) {
        this.userDetailsStore.upsert(userGuid, { access_settings });
      }
    });
  }

  /** If the response is lost, `findSavedDetails` checks whether the details were saved anyway. */
  private save(
    methodName: string,
    guids: string[],
    send: () => Promise<UserDetailsOperation>,
    findSavedDetails: () => Promise<UserDetailsOperation | undefined> = async () => undefined,
  ): Promise<UserDetailsOperation> {
    return this.usersService.runOperation(`UserDetailsService.${methodName}`, guids, {
      send: () => sendOrFindAfterLostAnswer(() => waitForAnswer(send()), findSavedDetails),
      isAccepted: isNotFail,
      storeData: (data) => this.applyDetails(data),
    });
  }

  private applyDetails(data: Partial<UserDetailsAnswer> | undefined): void {
    const { profile } = data ?? {};
    if (!data || !profile) {
      console.warn('handleUserDetailsOperation(): resulting data is empty');
      return;
    }
    transaction(() => {
      this.userDetailsStore.update(profile.userGuid, (details: UserDetails) =>
        mergeUserDetails(details, data),
      );
      this.usersService.setProfile(profile.userGuid, profile);
    });
  }
}
