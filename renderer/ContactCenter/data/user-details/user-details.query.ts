import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { filterFalsy } from '@core/utils/stream-operators.model';
import { defer, map, type Observable, of, switchMap, take } from 'rxjs';
import type { AccessAssociation, UserDetails } from './user-details.model';
import { UserDetailsService } from './user-details.service';
import { type UserDetailsState, UserDetailsStore } from './user-details.store';

/** Provides users' details, and loads them when they are first needed. */
@Service()
export class UserDetailsQuery extends BaseQueryEntity<UserDetails, UserDetailsState> {
  private readonly userDetailsService = inject(UserDetailsService);
  private readonly configStateQuery = inject(ConfigStateQuery);

  constructor() {
    super(inject(UserDetailsStore), () => true);
  }

  selectUserLoading(guid: string): Observable<boolean> {
    return this.select(({ detailsLoading }) => !!detailsLoading[guid]);
  }

  selectWithLoading(guid: string): Observable<UserDetails> {
    const loadEnd$ = this.selectUserLoading(guid).pipe(filterFalsy(), take(1));
    return loadEnd$.pipe(
      switchMap(() => this.selectEntity(guid)),
      switchMap((details) =>
        isComplete(details) ? of(details) : this.userDetailsService.loadDetails(guid),
      ),
    );
  }

  /**
   * Emits the signed-in user's details, or undefined if they can't be loaded. For other users, call
   * `selectWithLoading`, because this method never loads their details.
   */
  selectFullProfile(guid?: string): Observable<UserDetails | undefined> {
    return (guid ? of(guid) : this.configStateQuery.$userGuid).pipe(
      switchMap((userGuid) => this.selectEntity(userGuid)),
      switchMap((details) =>
        isComplete(details) ? of(details) : this.userDetailsService.loadFullProfile(),
      ),
    );
  }

  /**
   * Emits the users' access to business numbers. Loads missing access settings first, and fails if
   * the backend doesn't return all of them.
   */
  selectAccessAssociations(
    guids: readonly string[],
    { preventReload = false } = {},
  ): Observable<AccessAssociation[]> {
    return defer(async () => {
      const missingGuids = this.listMissing(guids);
      if (missingGuids.length && !preventReload)
        await this.userDetailsService.loadAssociations(missingGuids);
    }).pipe(
      switchMap(() => this.selectMany(guids)),
      map((details) => {
        const stillMissingGuids = this.listMissing(guids);
        if (stillMissingGuids.length)
          throw new Error(`Could not load settings for ${stillMissingGuids.join(', ')}`);
        return details.filter(hasAccessSettings).map(({ id, userGuid, access_settings }) => ({
          id,
          userGuid,
          access_settings,
        }));
      }),
    );
  }

  private listMissing(guids: readonly string[]): string[] {
    return guids.filter((guid) => !hasAccessSettings(this.getEntity(guid)));
  }
}

/** Whether all details are loaded. For some users, only the access settings are. */
const isComplete = (details: UserDetails | undefined): details is UserDetails => !!details?.profile;

const hasAccessSettings = (
  details: UserDetails | undefined,
): details is UserDetails & AccessAssociation => !!details?.access_settings;
