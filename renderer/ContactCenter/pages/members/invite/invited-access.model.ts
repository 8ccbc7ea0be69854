import type { NumbersAssignment } from '@data/user-details/user-details.model';

/**
 * Returns the numbers of a new member: those that the inviter has, or of these the ones that the
 * member has who is copied.
 */
export function createInvitedAccess(
  own: NumbersAssignment,
  source: NumbersAssignment | null,
): NumbersAssignment {
  if (!source || source.all) return own;
  const keep = (kind: 'calls' | 'messages') => {
    if (own.all) return source[kind];
    const known = new Set(source[kind]);
    return own[kind].filter((number) => known.has(number));
  };
  return { all: false, calls: keep('calls'), messages: keep('messages') };
}
