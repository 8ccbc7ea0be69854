import { Refusal } from '../http/router.ts';
import { isCovered, rightsOf } from '../scenario/rights.ts';
import { type Role } from '../scenario/roles.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { noNumbers, type NumberAccess, type User } from '../scenario/users.ts';
import { type UserUpdate } from './user-changes.ts';

/**
 * Maps the default roles to their names in rights, such as "admin" in "user:admin". Custom roles
 * use "custom".
 */
const kinds: Record<string, string> = {
  TenantAdmin: 'admin',
  TenantManager: 'manager',
  TenantAgent: 'agent',
};

/** Refuses the request with the error "AccessDenied" if `isAllowed` is false. */
export const requirePermission = (isAllowed: boolean): void => {
  if (isAllowed) return;
  const errors = [{ error_code: 'AccessDenied', message: '' }];
  throw new Refusal(403, { status: 'fupd', errors });
};

/**
 * Returns functions that check what the viewer may do with other members. Viewers can't change
 * members who have more rights than the viewer.
 */
export function memberRightsOf(scenario: Scenario, viewer: User) {
  const rights = rightsOf(scenario, viewer);
  const hasRight = (action: string, roleId: string, part = ''): boolean => {
    const role = scenario.roles.get(roleId);
    const kind = kinds[roleId] ?? 'custom';
    return !!role && rights(action, `user:${kind}${part}`) && isCovered(scenario, role, viewer);
  };
  /**
   * Viewers can only add business numbers that they can use themselves. A member's current numbers
   * are always allowed.
   */
  const mayGrant = (currentAccess: NumberAccess, newAccess: NumberAccess): boolean => {
    const { access } = viewer;
    if (access.all || currentAccess.all) return true;
    if (newAccess.all) return false;
    return (['calls', 'messages'] as const).every((kind) =>
      newAccess[kind].every(
        (number) => currentAccess[kind].includes(number) || access[kind].includes(number),
      ),
    );
  };
  const maySetNumbers = (roleId: string): boolean =>
    hasRight('edit', roleId, ':telecom') && hasRight('edit', roleId, ':journalAccess:messages');

  /** To change a member's role, viewers must have all rights of the old and of the new role. */
  const mayChangeRole = ({ guid, roleId }: User, target: Role): boolean =>
    guid !== viewer.guid &&
    hasRight('edit', roleId, ':profile:role') &&
    isCovered(scenario, target, viewer);

  return {
    maySee: ({ guid, roleId }: User): boolean =>
      guid === viewer.guid || hasRight('edit', roleId, ':profile') || hasRight('create', roleId),
    mayInvite: (roleId: string): boolean => hasRight('create', roleId),
    mayEdit: ({ roleId }: User): boolean => hasRight('edit', roleId, ':profile'),
    mayDelete: ({ guid, roleId }: User): boolean =>
      guid !== viewer.guid && hasRight('delete', roleId),
    maySupervise: ({ guid, roleId }: User): boolean =>
      guid !== viewer.guid && hasRight('supervise', roleId),
    mayChangeRole,
    mayChangeNumbers: ({ roleId, access }: User, numbers: NumberAccess): boolean =>
      maySetNumbers(roleId) && mayGrant(access, numbers),
    mayUpdate(user: User, { profile, access_settings: newAccess }: UserUpdate): boolean {
      const newRoleId = profile.role ?? user.roleId;
      const newRole = scenario.roles.get(newRoleId);
      const isSameRole = newRoleId === user.roleId;
      const isRoleDeleted = newRole === undefined;
      const isRoleAllowed = isSameRole || isRoleDeleted || mayChangeRole(user, newRole);
      const isAccessAllowed =
        !newAccess || (maySetNumbers(newRoleId) && mayGrant(user.access, newAccess));
      return hasRight('edit', user.roleId, ':profile') && isRoleAllowed && isAccessAllowed;
    },
    /** Allows deleted roles here, so that the request fails later with "Role not found". */
    mayCreate({ profile, access_settings: access }: UserUpdate): boolean {
      const roleId = profile.role ?? 'TenantAgent';
      const isRoleDeleted = !scenario.roles.has(roleId);
      const isAccessAllowed = !access || mayGrant(noNumbers, access);
      return (isRoleDeleted || hasRight('create', roleId)) && isAccessAllowed;
    },
  };
}

/**
 * Users can't change their own role or business numbers. Only administrators can change their own
 * extension.
 */
export function mayUpdateOwnProfile(
  scenario: Scenario,
  user: User,
  { profile, access_settings: access }: UserUpdate,
): boolean {
  const { role, extension } = profile;
  const mayEditProfile = rightsOf(scenario, user)('edit', 'profile');
  const changesRole = !!role && role !== user.roleId;
  const changesExtension = !!extension && extension !== user.extension;
  const isAdmin = user.roleId === 'TenantAdmin';
  return mayEditProfile && !access && !changesRole && (!changesExtension || isAdmin);
}
