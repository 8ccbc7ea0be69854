import { inject, Service } from '@angular/core';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import type { Role } from '@data/roles/role.model';
import { RolesQuery } from '@data/roles/roles.query';
import { isResellerRole } from '@data/users/user-rules.model';
import type { User } from '@data/users/user.model';
import { UsersQuery } from '@data/users/users.query';
import { combineLatest, distinctUntilChanged, map, type Observable } from 'rxjs';

/** By user guid: whether the signed-in user may give that user another role. */
export type RoleCandidates = ReadonlyMap<string, boolean>;

const isSameCandidate = (a: User, b: User | undefined): boolean =>
  a === b || (a.userGuid === b?.userGuid && a.role === b.role);

/** Most events change users without making others of them for this purpose. */
const areSameCandidates = (before: readonly User[], after: readonly User[]): boolean =>
  before.length === after.length &&
  before.every((user, index) => isSameCandidate(user, after[index]));

/** Tells who can be moved into a role. */
@Service({ autoProvided: false })
export class UsersListController {
  private readonly rolesQuery = inject(RolesQuery);
  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly usersQuery = inject(UsersQuery);

  selectMapForRoleChange(roleId: string): Observable<RoleCandidates> {
    const candidates$ = this.usersQuery.withLoading(
      this.usersQuery.selectAll({
        filterBy: ({ is_deleted, is_me, role }) => !is_deleted && !is_me && role !== roleId,
      }),
    );
    return combineLatest([
      candidates$.pipe(distinctUntilChanged(areSameCandidates)),
      this.rolesQuery.selectAll(),
    ]).pipe(
      map(([users, roles]) => {
        const movable = new Set(roles.filter((role) => this.mayTakeFrom(role)).map(({ id }) => id));
        return new Map(users.map(({ userGuid, role }) => [userGuid, movable.has(role)]));
      }),
    );
  }

  private mayTakeFrom({ id, isCovered }: Role): boolean {
    // The rights name no roles above the tenant.
    if (!isCovered || isResellerRole(id)) return false;
    return this.userAccessControlService.mayChangeUserRoleByScopes(id);
  }
}
