import type { NumbersAssignment } from '@data/user-details/user-details.model';

/**
 * Gives a new member the inviter's business numbers. A copy of an existing member only gets the
 * numbers that both the inviter and the original member have.
 */
export function createInvitedAccess(
  inviterAccess: NumbersAssignment,
  copiedAccess: NumbersAssignment | null,
): NumbersAssignment {
  if (!copiedAccess || copiedAccess.all) return inviterAccess;
  const listCommon = (kind: 'calls' | 'messages') => {
    if (inviterAccess.all) return copiedAccess[kind];
    const copiedNumbers = new Set(copiedAccess[kind]);
    return inviterAccess[kind].filter((number) => copiedNumbers.has(number));
  };
  return { all: false, calls: listCommon('calls'), messages: listCommon('messages') };
}
