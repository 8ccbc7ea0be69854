/*
 * Checks the order and the counting of agents with minimal user objects.
 */
import type { User } from '@data/users/user.model';
import { countByStatus, sortAgents } from './agents-board.model';

/**
 * The guid defaults to the last name, so that the expected lists read as names.
 */
const user = (last_name: string | undefined, userGuid = last_name) =>
  ({ last_name, userGuid }) as User;

it('sorts by the last name in any letter case, and puts agents without one at the end', () => {
  const users = [
    user('', 'first'),
    user('Bell'),
    user('adams'),
    user(undefined, 'second'),
    user('BELL'),
  ];
  const guids = sortAgents(users).map(({ userGuid }) => userGuid);
  // 'Bell' and 'BELL' have the same key, so they keep their input order, as do the two agents
  // without a name.
  expect(guids).toEqual(['adams', 'Bell', 'BELL', 'first', 'second']);
});

it('counts only the listed agents who have a status', () => {
  const statuses = new Map([
    ['ann', 'lunch'],
    ['bob', 'lunch'],
    ['hidden', 'lunch'],
  ]);
  // 'new' has no status, and 'hidden' has one but is not listed, so neither is counted.
  const agents = [user('ann'), user('bob'), user('new')];
  expect([...countByStatus(agents, (guid) => statuses.get(guid))]).toEqual([['lunch', 2]]);
});
