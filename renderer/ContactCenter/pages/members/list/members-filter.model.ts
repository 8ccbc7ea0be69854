import { LEGACY_FAKE_ROLE_ID } from '@data/roles/role-utils.model';
import { filterUsers } from '@data/users/user-rules.model';
import type { User } from '@data/users/user.model';

export type MembersFilter = {
  /** Ids of roles, and that of the pseudo-role for legacy members. Null for all roles. */
  roles: readonly string[] | null;
  substr: string;
};

export function filterMembers(
  users: readonly User[],
  { roles, substr }: MembersFilter,
): readonly User[] {
  const chosen = roles && new Set(roles);
  const isChosen = (user: User) =>
    !chosen || chosen.has(user.is_legacy ? LEGACY_FAKE_ROLE_ID : user.role);
  const members = chosen ? users.filter(isChosen) : users;
  return filterUsers(members, substr, { byForwarding: true, byEmail: true });
}

/** The state of the checkbox above the list. Nobody can select themselves. */
export function summarizeSelection(
  members: readonly User[],
  selected: ReadonlySet<string>,
): { checked: boolean; indeterminate: boolean } {
  if (selected.size === 0) return { checked: false, indeterminate: false };
  const others = members.filter((user) => !user.is_me);
  const checked = others.length > 0 && others.every(({ userGuid }) => selected.has(userGuid));
  return { checked, indeterminate: !checked };
}

/** Returns the first ones who can be selected, and no more than the limit. */
export function selectFirst(
  members: readonly User[],
  limit: number,
  isSelectable: (user: User) => boolean,
): Set<string> {
  const selected = new Set<string>();
  for (const user of members) {
    if (selected.size >= limit) break;
    if (isSelectable(user)) selected.add(user.userGuid);
  }
  return selected;
}
