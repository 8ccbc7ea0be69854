import type { Role } from '@data/roles/role.model';
import type { User } from '@data/users/user.model';

export type RoleOption =
  | { isDelimiter?: false; id: string; label: string; disabled: boolean; tooltip: string | null }
  | { isDelimiter: true };

/**
 * Returns the role that all users share, or null. Ignores legacy users, whose roles are outdated.
 */
function findCommonRole(users: readonly User[]): string | null {
  const roleIds = new Set(users.filter((user) => !user.is_legacy).map(({ role }) => role));
  const [firstRoleId = null] = roleIds;
  return roleIds.size === 1 ? firstRoleId : null;
}

/**
 * Lists default roles first, then custom roles, then roles that the signed-in user may not assign.
 * `users` are the selected members.
 */
export function createRoleOptions(roles: readonly Role[], users: readonly User[]): RoleOption[] {
  const commonRoleId = findCommonRole(users);
  const findObstacle = ({ id, isCovered }: Role): string | null => {
    if (id === commonRoleId) {
      return 'This role is unavailable because all selected users already have this role';
    }
    return isCovered ? null : 'Insufficient permissions to select this role';
  };
  const toOption = (role: Role): RoleOption => {
    const obstacle = findObstacle(role);
    return { id: role.id, label: role.name, disabled: obstacle !== null, tooltip: obstacle };
  };
  const assignableRoles = roles.filter(({ isCovered }) => isCovered);
  const roleGroups = [
    assignableRoles.filter(({ isDefault }) => isDefault),
    assignableRoles.filter(({ isDefault }) => !isDefault),
    roles.filter(({ isCovered }) => !isCovered),
  ].filter((group) => group.length > 0);
  return roleGroups.flatMap((group, index) => {
    const options = group.map(toOption);
    const isFirstGroup = index === 0;
    return isFirstGroup ? options : [{ isDelimiter: true }, ...options];
  });
}

/**
 * Returns the guids of the users who don't have this role yet. Includes all legacy users, because
 * their roles are outdated.
 */
export const listGuidsWithoutRole = (users: readonly User[], roleId: string): string[] =>
  users
    .filter(({ role, is_legacy: isLegacy }) => isLegacy || role !== roleId)
    .map(({ userGuid }) => userGuid);
