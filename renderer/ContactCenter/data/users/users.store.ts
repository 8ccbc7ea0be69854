import { inject, Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { type LoadOptions, runLoad } from '@core/store/run-load';
import { transaction } from '@core/store/transaction';
import type { BulkInviteResult } from './bulk-invite.model';
import type { User } from './user.model';
import { UsersApiService } from './users-api.service';

export type UsersState = {
  /** Whether changes to a user are being saved, by user guid. */
  inProgress: Record<string, boolean>;
  /**
   * True after an event about a user with a legacy role. Events don't contain `is_legacy`, so a
   * reload is needed.
   */
  areLegacyFlagsOutdated: boolean;
  bulkInviteInProgress: boolean;
  bulkInviteResult: BulkInviteResult | null;
};

/** All users of the tenant, including deleted ones. */
@Service()
export class UsersStore extends BaseEntityStore<User, UsersState> {
  private readonly usersApiService = inject(UsersApiService);
  // The indexes contain only users who aren't deleted.
  readonly byRole = this.index((user) => (user.is_deleted ? null : user.role));
  readonly byExtension = this.index((user) => (user.is_deleted ? null : user.extension));
  readonly byEmail = this.index((user) => (user.is_deleted ? null : user.email));

  constructor() {
    super(
      {
        inProgress: {},
        areLegacyFlagsOutdated: false,
        bulkInviteInProgress: false,
        bulkInviteResult: null,
      },
      { name: 'users', idKey: 'userGuid' },
    );
  }

  init(options?: LoadOptions): Promise<boolean> {
    const withDeleted = true;
    return runLoad(
      this,
      () => this.usersApiService.getAll(withDeleted),
      (users) => {
        this.upsertMany(users);
        this.update({ cached: true, areLegacyFlagsOutdated: false });
      },
      options,
    );
  }

  /**
   * Marks the users as deleted but keeps them in the store, so that their calls still show a name.
   */
  markDeleted(guids: readonly string[]): void {
    transaction(() => {
      const activeGuid = this.getActiveId();
      if (activeGuid && guids.includes(activeGuid)) this.setActive(null);
      this.update(guids, { is_deleted: true, avatars: undefined });
    });
  }
}
