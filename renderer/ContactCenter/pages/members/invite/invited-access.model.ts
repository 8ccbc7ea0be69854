import type { NumbersAssignment } from '@data/user-details/user-details.model';

/**
 * A new member gets the inviter's business numbers. If the inviter copies an existing member's
 * settings, the new member gets only the numbers that both of them have.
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
