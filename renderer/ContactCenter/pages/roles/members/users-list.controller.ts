import { inject, Service } from '@angular/core';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import type { Role } from '@data/roles/role.model';
import { RolesQuery } from '@data/roles/roles.query';
import { isResellerRole } from '@data/users/user-rules.model';
import type { User } from '@data/users/user.model';
import { UsersQuery } from '@data/users/users.query';
import { combineLatest, distinctUntilChanged, map, type Observable } from 'rxjs';

/** For each user guid, whether the signed-in user may change that user's role. */
export type RoleCandidates = ReadonlyMap<string, boolean>;

const isSameCandidate = (a: User, b: User | undefined): boolean =>
  a === b || (a.userGuid === b?.userGuid && a.role === b.role);

/** Compares only guids and roles, because only these affect whether a role can be changed. */
const areSameCandidates = (before: readonly User[], after: readonly User[]): boolean =>
  before.length === after.length &&
  before.every((user, index) => isSameCandidate(user, after[index]));

/** Determines which users the signed-in user may add to a role. */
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
        const changeableRoles = roles.filter((role) => this.mayMoveMembersOutOf(role));
        const changeableRoleIds = new Set(changeableRoles.map(({ id }) => id));
        return new Map(users.map(({ userGuid, role }) => [userGuid, changeableRoleIds.has(role)]));
      }),
    );
  }

  private mayMoveMembersOutOf({ id, isCovered }: Role): boolean {
    // Users can't move members out of a reseller role or a role with more rights than theirs.
    if (!isCovered || isResellerRole(id)) return false;
    return this.userAccessControlService.mayChangeUserRoleByScopes(id);
  }
}
