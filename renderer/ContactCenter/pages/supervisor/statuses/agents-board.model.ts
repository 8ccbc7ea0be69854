import type { User } from '@data/users/user.model';

type SortedAgent = { user: User; key: string };

/** Compares character codes. Agents without a last name stand at the end. */
function compareKeys({ key: left }: SortedAgent, { key: right }: SortedAgent): number {
  if (left === right) return 0;
  if (!left || !right) return left ? -1 : 1;
  return left < right ? -1 : 1;
}

/** The service may leave out an empty name. */
const toKey = ({ last_name }: Partial<User>): string => last_name?.toLowerCase() ?? '';

export const sortAgents = (users: readonly User[]): readonly User[] =>
  users
    .map((user) => ({ user, key: toKey(user) }))
    .sort(compareKeys)
    .map(({ user }) => user);

/** Counts the agents by the id of their status. Those without a status are left out. */
export function countByStatus(
  agents: readonly User[],
  findStatusId: (userGuid: string) => string | undefined,
): ReadonlyMap<string, number> {
  const counts = new Map<string, number>();
  for (const { userGuid } of agents) {
    const id = findStatusId(userGuid);
    if (id) counts.set(id, (counts.get(id) ?? 0) + 1);
  }
  return counts;
}

/** Returns the agents in rows, of which only the visible ones are drawn. */
export function toRows<Item>(items: readonly Item[], perRow: number): readonly Item[][] {
  return Array.from({ length: Math.ceil(items.length / perRow) }, (_, row) =>
    items.slice(row * perRow, (row + 1) * perRow),
  );
}
