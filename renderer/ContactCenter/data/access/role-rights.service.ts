import { computed, inject, Service, type Signal } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { RolesQuery } from '../roles/roles.query';
import type { UserActions } from '../users/user-actions.model';
import type { User } from '../users/user.model';
import { listUserActions, noRights, type RoleRights } from './role-rights.model';
import { UserAccessControlService } from './user-access-control.service';

/**
 * Caches the signed-in user's rights over the members of each role, because lists need them for
 * every row. Templates and `computed()` values that call these methods update automatically.
 */
@Service()
export class RoleRightsService {
  private readonly rolesQuery = inject(RolesQuery);
  private readonly userAccessControlService = inject(UserAccessControlService);
  private readonly managerId = inject(ConfigStateQuery).selectSignal((config) =>
    String(config.getValue().managerInfo?.managerUserId ?? ''),
  );
  private readonly coveredRoleIds = this.rolesQuery.selectSignal(
    (roles) =>
      new Set(roles.getAll({ filterBy: ({ isCovered }) => isCovered }).map(({ id }) => id)),
  );
  private readonly rightsByRole = new Map<string, Signal<RoleRights>>();

  /**
   * Returns what the signed-in user may do with members who have this role. Nothing is allowed
   * until the roles are loaded.
   */
  getRights(role: string): RoleRights {
    let rightsSignal = this.rightsByRole.get(role);
    if (!rightsSignal) {
      rightsSignal = computed(() => {
        // To manage members with this role, the signed-in user must have all rights of the role.
        const isCoveredByOwnRights = this.coveredRoleIds().has(role);
        if (!isCoveredByOwnRights) return noRights;
        return this.userAccessControlService.getRightsByScopes(role);
      });
      this.rightsByRole.set(role, rightsSignal);
    }
    return rightsSignal();
  }

  getActions(user: User): UserActions {
    return listUserActions(user, {
      ...this.getRights(user.role),
      mayEditSelf: this.userAccessControlService.mayEditSelf(),
      isUserInManageMode: this.isUserInManageMode(user),
    });
  }

  /** Whether the user can be selected for bulk operations. */
  isSelectable(user: User): boolean {
    const { mayDelete, mayChangeRole } = this.getRights(user.role);
    return (mayDelete || mayChangeRole) && !user.is_me && !this.isUserInManageMode(user);
  }

  /** Whether this user is the manager who is working on the tenant's behalf (manage mode). */
  isUserInManageMode({ id }: User): boolean {
    return String(id) === this.managerId();
  }
}
