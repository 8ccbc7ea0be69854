import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { whenLoaded } from '@core/store/when-loaded';
import { keyBy } from '@core/utils/array-utils.model';
import { combineLatest, filter, map, type Observable, of, switchMap } from 'rxjs';
import { getUserRoleName, isResellerRole, isUserRole } from '../users/user-rules.model';
import { type User, UserRole } from '../users/user.model';
import { UsersService } from '../users/users.service';
import { UsersStore } from '../users/users.store';
import * as RoleUtils from './role-utils.model';
import type { Role } from './role.model';
import { RolesStore } from './roles.store';

const byName = (a: Role, b: Role) =>
  a.name.localeCompare(b.name, undefined, { sensitivity: 'accent' });

@Service()
export class RolesQuery extends BaseQueryEntity<Role> {
  private readonly configStateQuery = inject(ConfigStateQuery);
  /**
   * The ids of missing roles that have already caused a reload. There is no second reload, because
   * the backend may never return these roles.
   */
  private readonly retriedRoleIds = new Set<string>();

  readonly defaultRoles$ = this.selectAll({
    filterBy: ({ isDefault }) => isDefault,
    sortBy: RoleUtils.sortDefaultRoles,
  });
  readonly customRoles$ = this.selectAll({
    filterBy: ({ isDefault }) => !isDefault,
    sortBy: byName,
  });
  readonly all$ = combineLatest([this.defaultRoles$, this.customRoles$]).pipe(
    map(([defaultRoles, customRoles]) => [...defaultRoles, ...customRoles]),
  );

  constructor() {
    const rolesStore = inject(RolesStore);
    super(rolesStore, (options) => rolesStore.load(options));
    // `isCovered` depends on the signed-in user's rights.
    this.reloadAfter('break', 'rights');
    const usersStore = inject(UsersStore);
    this.reloadForUnknownRoles(usersStore);
    this.reloadAgainIfRolesAreMissing(rolesStore, usersStore);
    // There is no event when a colleague deletes a role. The app only notices when assigning the
    // role fails.
    inject(UsersService)
      .missingRole$.pipe(takeUntilDestroyed())
      .subscribe(() => void this.refresh());
  }

  /** Returns whether the reload succeeded. */
  async refresh(): Promise<boolean> {
    await this.reload({ skipLoadingIndication: this.getHasCache() });
    return !this.getValue().error;
  }

  selectById(id: string): Observable<Role | undefined> {
    return whenLoaded(this, this.selectEntity(id));
  }

  selectRolesMap(): Observable<Map<string, Role>> {
    return this.selectAll().pipe(map((roles) => keyBy(roles, ({ id }) => id)));
  }

  withInitLoading<Value>(selection$: Observable<Value>): Observable<Value> {
    return whenLoaded(this, selection$);
  }

  /** Emits the first unused name: "New role", "New role (1)" and so on. */
  selectNewDefaultName(baseName = RoleUtils.NEW_ROLE_NAME): Observable<string> {
    return this.selectNames().pipe(
      map((names) => {
        let name = baseName;
        let number = 0;
        while (names.has(name.toLowerCase())) {
          number += 1;
          name = `${baseName} (${number})`;
        }
        return name;
      }),
    );
  }

  /**
   * Emits the preselected role for new users: "Agent" if the signed-in user may invite agents,
   * otherwise the first custom role that they may invite.
   */
  selectEligibleForInvite(mayInvite: (roleId: string) => boolean): Observable<Role | undefined> {
    return this.selectAll({ filterBy: ({ id }) => mayInvite(id) }).pipe(
      map((roles) => {
        const agentRole = roles.find(({ id }) => id === UserRole.TenantAgent);
        const firstCustomRole = roles.find(({ isDefault }) => !isDefault);
        return agentRole ?? firstCustomRole;
      }),
    );
  }

  /** Emits a copy of the role with a new name, ready to be created. */
  selectCopyFrom(roleId: string): Observable<Role | undefined> {
    return combineLatest([this.selectEntity(roleId), this.selectNames()]).pipe(
      map(([role, names]) => {
        if (!role) return undefined;
        let name = RoleUtils.getNameForCopy(role.name);
        while (names.has(name.toLowerCase())) name = RoleUtils.getNameForCopy(name);
        return RoleUtils.getCopy(role, name);
      }),
    );
  }

  /**
   * Emits the role of the manager who is working on the tenant's behalf. Emits undefined outside
   * manage mode.
   */
  selectManagerRoleName(): Observable<string | undefined> {
    return this.configStateQuery.$managerInfo.pipe(
      switchMap((manager) => {
        if (!manager) return of(undefined);
        const { managerRole } = manager;
        if (isUserRole(managerRole)) return of(getUserRoleName(managerRole));
        return this.selectById(managerRole).pipe(map((role) => role?.name));
      }),
    );
  }

  selectUniqueName(name: string): Observable<boolean> {
    return this.selectNames().pipe(map((names) => !names.has(name.toLowerCase())));
  }

  /**
   * There are no events about new roles, so the roles are reloaded when an event assigns an unknown
   * role to a user.
   */
  private reloadForUnknownRoles(usersStore: UsersStore): void {
    const areRolesLoaded = () => this.getHasCache();
    usersStore.actions$
      .pipe(
        filter(areRolesLoaded),
        filter(({ ids }) =>
          ids.some((guid) => {
            const user = usersStore.getEntity(guid);
            return user !== undefined && this.hasUnknownRole(user);
          }),
        ),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.refresh());
  }

  /**
   * Reloads the roles if a user's role is missing from the response. The role may have been created
   * after the backend read the roles.
   */
  private reloadAgainIfRolesAreMissing(rolesStore: RolesStore, usersStore: UsersStore): void {
    rolesStore.actions$
      .pipe(
        filter(({ type }) => type === 'set'),
        map(() => usersStore.getAll().filter((user) => this.hasUnknownRole(user))),
        filter((usersWithUnknownRole) => usersWithUnknownRole.length > 0),
        takeUntilDestroyed(),
      )
      .subscribe((usersWithUnknownRole) => {
        for (const { role } of usersWithUnknownRole) this.retriedRoleIds.add(role);
        void this.refresh();
      });
  }

  private hasUnknownRole({ role, is_deleted }: User): boolean {
    if (is_deleted || this.hasEntity(role) || this.retriedRoleIds.has(role)) return false;
    return !isResellerRole(role); // The list of roles never contains reseller roles
  }

  /** Emits the names in lower case, because the comparison ignores case. */
  private selectNames(): Observable<Set<string>> {
    return this.selectAll().pipe(
      map((roles) => new Set(roles.map(({ name }) => name.toLowerCase()))),
    );
  }
}
