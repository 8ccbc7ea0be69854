import { LEGACY_FAKE_ROLE_ID } from '@data/roles/role-utils.model';
import { filterUsers } from '@data/users/user-rules.model';
import type { User } from '@data/users/user.model';

export type MembersFilter = {
  /**
   * The ids of the roles to show. `LEGACY_FAKE_ROLE_ID` shows the legacy members. Null means all
   * roles.
   */
  roles: readonly string[] | null;
  substr: string;
};

export function filterMembers(
  users: readonly User[],
  { roles, substr }: MembersFilter,
): readonly User[] {
  const roleIds = roles && new Set(roles);
  const getFilterOption = (user: User) => (user.is_legacy ? LEGACY_FAKE_ROLE_ID : user.role);
  const members = roleIds ? users.filter((user) => roleIds.has(getFilterOption(user))) : users;
  return filterUsers(members, substr, { byForwarding: true, byEmail: true });
}

/**
 * Returns the state of the "Select all" checkbox. Ignores the signed-in user, who can't be
 * selected.
 */
export function summarizeSelection(
  members: readonly User[],
  selectedGuids: ReadonlySet<string>,
): { checked: boolean; indeterminate: boolean } {
  if (selectedGuids.size === 0) return { checked: false, indeterminate: false };
  const otherMembers = members.filter((user) => !user.is_me);
  const checked =
    otherMembers.length > 0 && otherMembers.every(({ userGuid }) => selectedGuids.has(userGuid));
  return { checked, indeterminate: !checked };
}

/** Returns the guids of the first selectable members, up to the limit. */
export function selectUpToLimit(
  members: readonly User[],
  limit: number,
  isSelectable: (user: User) => boolean,
): Set<string> {
  const selectedGuids = new Set<string>();
  for (const user of members) {
    if (selectedGuids.size >= limit) break;
    if (isSelectable(user)) selectedGuids.add(user.userGuid);
  }
  return selectedGuids;
}
