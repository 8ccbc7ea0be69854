import { deepEqual, isPlainObject, objectKeys } from '@core/utils/object-utils.model';
import { UserRole } from '../users/user.model';
import type { Role, RoleUpdate } from './role.model';

export const NEW_ROLE_NAME = 'New role';
/** The id of a role until the backend has created the role and chosen its real id. */
export const NEW_ROLE_ID = 'NEW_ROLE';
/** The id of the pseudo-role "Legacy", for users who have a role from the old permission model. */
export const LEGACY_FAKE_ROLE_ID = 'LEGACY_FAKE_ID';
export const LEGACY_ROLE_NAME = 'Legacy';
export const LEGACY_NOTICE =
  "Users whose role settings don't match the current ones are automatically assigned to the Legacy role";

export function isSupervisor({ supervisorWorkplace }: Role): boolean {
  return supervisorWorkplace.includes('full');
}

export function isNew({ id }: Role): boolean {
  return isSynteticId(id);
}

export function isSynteticId(id: string): boolean {
  return id === NEW_ROLE_ID;
}

/** Returns the initial settings of a new role, with hardly any rights. */
export function defaultRestrictive(name = NEW_ROLE_NAME): Role {
  return {
    id: NEW_ROLE_ID,
    isCovered: true,
    name,
    callflows: ['none'],
    supervisorWorkplace: ['none'],
    calls: { scope: 'personal', numbers: [] },
    media: ['viewPersonal'],
    interactions: ['viewPersonal'],
    isDefault: false,
    reports: ['none'],
    campaigns: ['none'],
    lists: ['none'],
    businessNumbers: ['none'],
    profile: ['none'],
    users: { forRoles: [], operations: [] },
    groups: ['view'],
    roles: ['none'],
    statuses: ['none'],
    apiIntegration: ['none'],
    crmIntegrations: ['none'],
    contacts: ['view'],
    account: ['none'],
  };
}

/** Whether the role has no rights over other users. */
export const managesNobody = ({ forRoles }: Role['users']): boolean =>
  forRoles.every((kind) => kind === 'none');

export function hasSameRights(storedRole: Role, sentRole: RoleUpdate): boolean {
  const { scope, numbers } = storedRole.calls;
  const selectedNumbers = numbers.filter(({ accessType }) => accessType === 'selected');
  const storedRights = {
    ...storedRole,
    calls: { scope, numbers: selectedNumbers.map(({ number }) => number) },
  };
  const sentAreas = objectKeys(sentRole).filter((key) => key !== 'id' && key !== 'name');
  return sentAreas.every((area) =>
    deepEqual(sortLists(storedRights[area]), sortLists(sentRole[area])),
  );
}

/**
 * Sorts all lists, because the backend may return them in a different order than they were sent.
 */
function sortLists(rights: unknown): unknown {
  if (Array.isArray(rights)) return rights.toSorted();
  if (!isPlainObject(rights)) return rights;
  return Object.fromEntries(Object.entries(rights).map(([key, value]) => [key, sortLists(value)]));
}

export function getCopy(role: Role, name = NEW_ROLE_NAME): Role {
  const copy: Role = { ...structuredClone(role), id: NEW_ROLE_ID, name, isDefault: false };
  if (managesNobody(copy.users)) copy.users.forRoles = ['all'];
  return copy;
}

/** Returns "Sales (copy)" for "Sales", "Sales (copy 2)" for "Sales (copy)" and so on. */
export function getNameForCopy(name: string): string {
  const copySuffix = / ?\(copy(?: (\d+))?\)$/i.exec(name);
  if (!copySuffix) return `${name} (copy)`;
  const baseName = name.slice(0, copySuffix.index);
  const copyNumber = Number(copySuffix[1] ?? 1);
  return copyNumber === 0 ? `${baseName} (copy)` : `${baseName} (copy ${copyNumber + 1})`;
}

const defaultRoleOrder: string[] = [
  UserRole.TenantAdmin,
  UserRole.TenantManager,
  UserRole.TenantAgent,
];

/** Sorts administrators before managers and agents. Unknown default roles come first. */
export function sortDefaultRoles(a: Role, b: Role): number {
  return defaultRoleOrder.indexOf(a.id) - defaultRoleOrder.indexOf(b.id);
}

export function searchMatches({ name }: Role, text: string): boolean {
  return searchMatchesByName(name, text);
}

export function searchMatchesByName(name: string, text: string): boolean {
  return name.trim().toLowerCase().includes(text.toLowerCase());
}
