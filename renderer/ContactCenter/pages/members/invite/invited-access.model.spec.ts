/*
 * Checks which numbers a new member gets, with and without a copied member.
 */
import { createInvitedAccess } from './invited-access.model';

const allNumbers = { all: true, calls: [], messages: [] };
const someNumbers = { all: false, calls: ['1', '2'], messages: ['2'] };

// In the last case, calls share only '2'. Messages share nothing, because '2' and '1' differ,
// which shows that the two kinds are intersected separately.
it.each([
  ['all numbers if the inviter has all', allNumbers, null, allNumbers],
  ["the inviter's numbers even if the copied member has all", someNumbers, allNumbers, someNumbers],
  ["the copied member's numbers if the inviter has all", allNumbers, someNumbers, someNumbers],
  [
    'the numbers that both the inviter and the copied member have',
    someNumbers,
    { all: false, calls: ['2', '3'], messages: ['1'] },
    { all: false, calls: ['2'], messages: [] },
  ],
])('assigns %s', (_, inviterAccess, copiedAccess, expected) =>
  expect(createInvitedAccess(inviterAccess, copiedAccess)).toEqual(expected),
);
