import { effect, inject, Service, untracked } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { rendererEnvironment } from '@core/environment/environment';
import { WINDOW_CONFIG } from '@core/platform/window';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { whenLoaded } from '@core/store/when-loaded';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { filterDefined } from '@core/utils/stream-operators.model';
import {
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  switchMap,
} from 'rxjs';
import type { User } from './user.model';
import { UsersRealtimeService } from './users-realtime.service';
import { type UsersState, UsersStore } from './users.store';

const isExisting = ({ is_deleted }: User): boolean => !is_deleted;

@Service()
export class UsersQuery extends BaseQueryEntity<User, UsersState> {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly usersStore = inject(UsersStore);
  private readonly config = inject(WINDOW_CONFIG);
  private readonly existingUsers$ = this.selectAll({ filterBy: isExisting });

  /** The signed-in user. */
  readonly current$ = this.configStateQuery.$userGuid.pipe(
    switchMap((guid) => this.selectEntity(guid)),
    filterDefined(),
  );
  readonly currentUserGuid$ = this.current$.pipe(
    map(({ userGuid }) => userGuid),
    distinctUntilChanged(),
  );
  readonly inProgress$ = this.select('inProgress');
  /** The logins and e-mail addresses that are already in use. */
  readonly allLogins$ = this.existingUsers$.pipe(
    map((users) => new Set(users.flatMap(({ email, login }) => [email, login]))),
  );
  readonly allExtensions$ = this.existingUsers$.pipe(
    map((users) => users.flatMap(({ extension }) => extension ?? [])),
  );
  readonly hasLegacy$ = this.selectAll().pipe(
    map((users) => users.some((user) => user.is_legacy && isExisting(user))),
    distinctUntilChanged(),
  );
  /** Whether a bulk operation can include all users. */
  readonly withinBatchLimit$ = combineLatest([
    this.selectCount(isExisting),
    this.configStateQuery.$usersBatchLimit,
  ]).pipe(map(([count, limit]) => count <= limit));

  constructor() {
    const usersStore = inject(UsersStore);
    const usersRealtimeService = inject(UsersRealtimeService);
    super(usersStore, (options) =>
      usersRealtimeService.loadAndApplyEvents(() => usersStore.init(options)),
    );
    this.reloadAfter('break');
  }

  /**
   * Reloads the users whenever their `is_legacy` flags may be outdated. Pages that show these flags
   * must call this in their constructor.
   */
  keepLegacyFlagsCurrent(): void {
    const isOutdated = this.selectSignal((users) => users.getValue().areLegacyFlagsOutdated);
    effect(() => {
      if (isOutdated()) untracked(() => void this.reload({ skipLoadingIndication: true }));
    });
  }

  /** Delays the values of `selection$` until the users have been loaded or have failed to load. */
  withLoading<Value>(selection$: Observable<Value>): Observable<Value> {
    return whenLoaded(this, selection$);
  }

  /**
   * Emits the signed-in user. Unlike `current$`, emits undefined if the users couldn't be loaded.
   */
  selectCurrentUser(): Observable<User | undefined> {
    return this.configStateQuery.$userGuid.pipe(switchMap((guid) => this.selectUserByGuid(guid)));
  }

  selectCurrentUserId(): Observable<string> {
    return this.currentUserGuid$;
  }

  selectUserByGuid(guid: string): Observable<User | undefined> {
    return this.withLoading(this.selectEntity(guid));
  }

  getExistingUser(guid: string): User | undefined {
    const user = this.getEntity(guid);
    return user && isExisting(user) ? user : undefined;
  }

  selectExistingUserByGuid(guid: string, includeDeleted = false): Observable<User | undefined> {
    return this.selectUserByGuid(guid).pipe(
      filter((user) => includeDeleted || !user || isExisting(user)),
    );
  }

  selectAllExistingUsers(): Observable<readonly User[]> {
    return this.withLoading(this.existingUsers$);
  }

  selectAllDeletedUsers(): Observable<readonly User[]> {
    return this.withLoading(this.selectAll({ filterBy: (user) => !isExisting(user) }));
  }

  selectAllGuids({ includeDeleted = false } = {}): Observable<string[]> {
    const users$ = includeDeleted ? this.selectAll() : this.existingUsers$;
    return users$.pipe(map((users) => users.map(({ userGuid }) => userGuid)));
  }

  /** Emits the users with this role who aren't deleted. */
  selectByRole(roleId: string, { discardLegacy = false } = {}): Observable<readonly User[]> {
    const users$ = this.selectBy(this.usersStore.byRole, roleId);
    if (!discardLegacy) return users$;
    return users$.pipe(map((users) => users.filter(({ is_legacy }) => !is_legacy)));
  }

  selectCountByRole(): Observable<Record<string, number>> {
    return this.selectAll({ filterBy: (user) => isExisting(user) && !user.is_legacy }).pipe(
      map((users) => {
        const counts: Record<string, number> = {};
        for (const { role } of users) counts[role] = (counts[role] ?? 0) + 1;
        return counts;
      }),
    );
  }

  selectByEmail(email: string): Observable<User | undefined> {
    return this.selectFirstBy(this.usersStore.byEmail, email);
  }

  /** Finds a user by extension. A number with a plus sign is never an extension. */
  selectByNumber(number: string): Observable<User | undefined> {
    return this.selectFirstBy(this.usersStore.byExtension, normalizePhone(number));
  }

  selectByExtension(extension: string | null | undefined): Observable<User | undefined> {
    if (!extension) return of(undefined);
    return this.selectFirstBy(
      this.usersStore.byExtension,
      normalizePhone(extension, { omitPlus: true }),
    );
  }

  /** Emits the forwarding numbers of all users. */
  selectForwardings(): Observable<Set<string>> {
    return this.existingUsers$.pipe(map((users) => new Set(users.flatMap(({ phones }) => phones))));
  }

  selectUserInProgress(guid: string): Observable<boolean> {
    return this.select(({ inProgress }) => !!inProgress[guid]);
  }

  /** Emits the link that lets a manager work as this user, or null for the signed-in user. */
  selectSuperviseLink(guid: string): Observable<string | null> {
    return combineLatest([
      this.currentUserGuid$,
      this.configStateQuery.select(({ authInfo }) => authInfo.tenantId),
      this.selectUserByGuid(guid),
    ]).pipe(
      map(([currentGuid, tenantId, user]) => {
        if (!user) throw new Error(`User '${guid}' has not been found`);
        if (!tenantId) throw new Error('Could not find active tenant id');
        if (guid === currentGuid) return null;
        const query = new URLSearchParams({ UserId: String(user.id), InstanceId: tenantId });
        return `${this.config.webuiBaseUrl}/Manage/AuthRedirect?${query}`;
      }),
    );
  }

  /** Emits whether the tenant is so large that its live views must be updated less often. */
  selectHugeFlag(): Observable<boolean> {
    const { agents: minAgentCount } = rendererEnvironment.hugeTenant;
    return this.withLoading(this.selectCount(isExisting)).pipe(
      map((userCount) => userCount >= minAgentCount),
      distinctUntilChanged(),
    );
  }

  private selectFirstBy(index: UsersStore['byEmail'], key: string): Observable<User | undefined> {
    return this.withLoading(this.selectBy(index, key)).pipe(map(([user]) => user));
  }
}
