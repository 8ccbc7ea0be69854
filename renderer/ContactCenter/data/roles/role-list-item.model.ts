import { isSupervisor, NEW_ROLE_ID } from './role-utils.model';
import type { Role } from './role.model';

export type RoleListItem = Pick<Role, 'id' | 'name' | 'isDefault'> & { isSupervisor: boolean };

export function toListItem(role: Role): RoleListItem {
  const { id, name, isDefault } = role;
  return { id, name, isDefault, isSupervisor: isSupervisor(role) };
}

/** Returns the list item for a role that is being created. */
export function getSyntheticListItem(): RoleListItem {
  return { id: NEW_ROLE_ID, name: 'Create a new role..', isDefault: false, isSupervisor: false };
}
