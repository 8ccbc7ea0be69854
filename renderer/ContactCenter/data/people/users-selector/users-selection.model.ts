import { getFullUserName } from '../../users/user-rules.model';
import type { User } from '../../users/user.model';

/**
 * Whether each user is selected, by guid. Deselected users stay in the map, so that they keep their
 * position when they are selected again.
 */
export type UsersSelection = ReadonlyMap<string, boolean>;

export const createSelection = (guids: readonly string[]): UsersSelection =>
  new Map(guids.map((guid) => [guid, true]));

export const listSelected = (selection: UsersSelection): string[] =>
  [...selection].filter(([, isSelected]) => isSelected).map(([guid]) => guid);

export function filterUsersByName(users: readonly User[], search: string): readonly User[] {
  const searchText = search.trim().toLowerCase();
  if (!searchText) return users;
  return users.filter((user) => getFullUserName(user).toLowerCase().includes(searchText));
}
