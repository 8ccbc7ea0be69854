import type { User } from '@data/users/user.model';

type SortedAgent = { user: User; key: string };

/** Compares last names by their character codes. Agents without a last name come last. */
function compareKeys({ key: left }: SortedAgent, { key: right }: SortedAgent): number {
  if (left === right) return 0;
  if (!left || !right) return left ? -1 : 1;
  return left < right ? -1 : 1;
}

/** The service may omit the last name if it is empty. */
const toKey = ({ last_name }: Partial<User>): string => last_name?.toLowerCase() ?? '';

export const sortAgents = (users: readonly User[]): readonly User[] =>
  users
    .map((user) => ({ user, key: toKey(user) }))
    .sort(compareKeys)
    .map(({ user }) => user);

/** Returns the number of agents for each status id. Agents without a status are not counted. */
export function countByStatus(
  agents: readonly User[],
  findStatusId: (userGuid: string) => string | undefined,
): ReadonlyMap<string, number> {
  const counts = new Map<string, number>();
  for (const { userGuid } of agents) {
    const statusId = findStatusId(userGuid);
    if (statusId) counts.set(statusId, (counts.get(statusId) ?? 0) + 1);
  }
  return counts;
}

/** Splits the tiles into rows, so that only the visible rows have to be rendered. */
export function toRows<Item>(items: readonly Item[], perRow: number): readonly Item[][] {
  return Array.from({ length: Math.ceil(items.length / perRow) }, (_, row) =>
    items.slice(row * perRow, (row + 1) * perRow),
  );
}
