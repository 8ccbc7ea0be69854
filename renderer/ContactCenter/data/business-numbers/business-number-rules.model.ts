/*
 * Holds the notices about adding or choosing numbers, and the rules for texting, deletion and
 * access. The rules work only on their arguments, so queries and components can share them. Phone
 * numbers from access settings are normalized before they are compared, whereas deletions are
 * grouped by the exact number.
 */
import { normalizePhone } from '@core/utils/phone-utils.model';
import type { AccessAssociation } from '../user-details/user-details.model';
import type { BusinessNumber } from './business-number.model';

export const LOCAL_PRESENCE_SUGGESTION =
  'This business number matches or serves as an overlay for client area codes in your record list. Select it to improve coverage and connection rates.';

export const ADD_NUMBERS_NOTICE = 'Add business numbers to your account';
export const ADD_MISSING_NUMBERS_NOTICE =
  'Add numbers with the missing area codes to improve coverage and connection rates';

/**
 * `ignoreVerification` skips only the last condition. The permission to text and a mode of
 * "Enabled" or "Capable" are required either way.
 */
export function isSmsCapableNumber(number: BusinessNumber, ignoreVerification = false): boolean {
  const { mayText, smsMode, numberMessagingVerified } = number;
  const isSwitchedOn = smsMode === 'Enabled' || smsMode === 'Capable';
  return mayText && isSwitchedOn && (ignoreVerification || numberMessagingVerified);
}

export function isDeletedNumber({ whenDeleted }: BusinessNumber): boolean {
  return !!whenDeleted;
}

/** Returns the numbers that at least one of the users may call from. */
export function filterNumbersByAccess(
  associations: readonly AccessAssociation[],
  numbers: readonly BusinessNumber[],
): readonly BusinessNumber[] {
  const hasAccessToAll = associations.some(({ access_settings }) => access_settings.all);
  // Returns the same array, not a copy.
  if (hasAccessToAll) return numbers;
  // Both sides go through this function, so "15550100001" in the settings matches "+15550100001"
  // in the account.
  const toDigits = (number: string) => normalizePhone(number, { omitPlus: true });
  const callableNumbers = new Set(
    associations.flatMap(({ access_settings }) =>
      access_settings.calls.map(({ number }) => toDigits(number)),
    ),
  );
  return numbers.filter(({ number }) => callableNumbers.has(toDigits(number)));
}

/** Returns the latest deletion of each number. Leaves out numbers that are active again. */
export function listLatestDeletions(
  deletions: readonly BusinessNumber[],
  isActive: (number: string) => boolean,
): BusinessNumber[] {
  const latestDeletions = new Map<string, BusinessNumber>();
  for (const deletion of deletions) {
    if (isActive(deletion.number)) continue;
    const latestDeletion = latestDeletions.get(deletion.number);
    // The comparison is strict, so of two deletions with the same time the first one stays.
    // Replacing a value in a `Map` keeps its position, and the result follows the order in which
    // the numbers first appear.
    if (!latestDeletion || deletionTime(deletion) > deletionTime(latestDeletion)) {
      latestDeletions.set(deletion.number, deletion);
    }
  }
  return [...latestDeletions.values()];
}

/**
 * `Date.parse` returns NaN for a missing or unreadable date, and any comparison with NaN is false.
 * Falling back to 0 lets a deletion with a valid later date win.
 */
const deletionTime = ({ whenDeleted }: BusinessNumber) => Date.parse(whenDeleted ?? '') || 0;
