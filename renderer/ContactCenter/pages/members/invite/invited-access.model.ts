import type { NumbersAssignment } from '@data/user-details/user-details.model';

/**
 * Returns the business numbers of a new member: those of the inviter. If a member is copied, only the
 * numbers that both of them have.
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
