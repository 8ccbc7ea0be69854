import type { Role } from '@data/roles/role.model';
import type { User } from '@data/users/user.model';

export type RoleOption =
  | { isDelimiter?: false; id: string; label: string; disabled: boolean; tooltip: string | null }
  | { isDelimiter: true };

/** Returns the role that all users share, or null. Ignores legacy users, whose roles are outdated. */
function findCommonRole(users: readonly User[]): string | null {
  const roles = new Set(users.filter((user) => !user.is_legacy).map(({ role }) => role));
  const [role = null] = roles;
  return roles.size === 1 ? role : null;
}

/** Lists default roles first, then custom roles, then those that the signed-in user may not assign. */
export function createRoleOptions(roles: readonly Role[], users: readonly User[]): RoleOption[] {
  const commonRole = findCommonRole(users);
  const toTooltip = ({ id, isCovered }: Role): string | null => {
    if (id === commonRole) {
      return 'This role is unavailable because all selected users already have this role';
    }
    return isCovered ? null : 'Insufficient permissions to select this role';
  };
  const groups = [
    roles.filter(({ isCovered, isDefault }) => isCovered && isDefault),
    roles.filter(({ isCovered, isDefault }) => isCovered && !isDefault),
    roles.filter(({ isCovered }) => !isCovered),
  ].filter((group) => group.length > 0);
  return groups.flatMap((group, index): RoleOption[] => [
    ...(index > 0 ? [{ isDelimiter: true } as const] : []),
    ...group.map((role) => {
      const tooltip = toTooltip(role);
      return { id: role.id, label: role.name, disabled: tooltip !== null, tooltip };
    }),
  ]);
}

/**
 * Returns the guids of the users who don't have this role yet. Includes all legacy users, because
 * their roles are outdated.
 */
export const listGuidsWithoutRole = (users: readonly User[], roleId: string): string[] =>
  users
    .filter(({ role, is_legacy: isLegacy }) => isLegacy || role !== roleId)
    .map(({ userGuid }) => userGuid);
