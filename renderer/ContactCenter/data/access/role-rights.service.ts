import { computed, inject, Service, type Signal } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { RolesQuery } from '../roles/roles.query';
import type { UserActions } from '../users/user-actions.model';
import type { User } from '../users/user.model';
import { listUserActions, noRights, type RoleRights } from './role-rights.model';
import { UserAccessControlService } from './user-access-control.service';

/**
 * The rights that lists of members need, worked out once for each role. Computed values and
 * templates that ask for them follow their changes.
 */
@Service()
export class RoleRightsService {
  private readonly rolesQuery = inject(RolesQuery);
  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly managerId = inject(ConfigStateQuery).selectSignal((config) =>
    String(config.getValue().managerInfo?.managerUserId ?? ''),
  );
  private readonly coverage = this.rolesQuery.selectSignal(
    (roles) =>
      new Set(roles.getAll({ filterBy: ({ isCovered }) => isCovered }).map(({ id }) => id)),
  );
  private readonly byRole = new Map<string, Signal<RoleRights>>();

  /** Whether the signed-in user has all rights of the role. */
  isCovered(role: string): boolean {
    return this.coverage().has(role);
  }

  /** There are none until the roles are loaded. */
  getRights(role: string): RoleRights {
    const known = this.byRole.get(role);
    if (known) return known();
    const rights = computed(() =>
      this.isCovered(role) ? this.userAccessControlService.getRightsByScopes(role) : noRights,
    );
    this.byRole.set(role, rights);
    return rights();
  }

  getActions(user: User): UserActions {
    return listUserActions(user, {
      ...this.getRights(user.role),
      mayEditSelf: this.userAccessControlService.mayEditSelf(),
      restrictedByManage: this.isManagerOfSession(user),
    });
  }

  /** Whether the user may take part in bulk operations. */
  isSelectable(user: User): boolean {
    const { mayDelete, mayChangeRole } = this.getRights(user.role);
    return (mayDelete || mayChangeRole) && !user.is_me && !this.isManagerOfSession(user);
  }

  /** A manager who works in the tenant's name does so as this user. */
  isManagerOfSession({ id }: User): boolean {
    return String(id) === this.managerId();
  }
}
