import { diffByKey, difference } from '@core/utils/array-utils.model';
import { deepEqual, objectKeys } from '@core/utils/object-utils.model';
import { toAccessSettingsUpdate } from '@data/business-numbers/access-editor/number-access.model';
import { copyEmergencyAddress } from '@data/user-details/address/emergency-address.model';
import type {
  AccessSettings,
  EmergencyAddressSettings,
  NumbersAssignment,
  UserDetailsAnswer,
  UserDetailsUpdate,
} from '@data/user-details/user-details.model';
import * as MemberProfileMapper from '../profile-form/member-profile-mapper.model';

export type MemberFormValue = {
  profile: MemberProfileMapper.ProfileFormValue;
  address: EmergencyAddressSettings | null;
  access_settings: NumbersAssignment | null;
  role: string | null;
};

/** The data that is sent to the backend when a member is saved, except for the picture. */
export type MemberUpdate = Omit<UserDetailsUpdate, 'avatar_base64'>;

/** Tells the backend to keep the stored value of a field. */
const UNCHANGED = null;

/**
 * Applies only the user's own changes to the currently stored member. Sending the whole form would
 * undo changes that colleagues have saved since the form was opened.
 */
export function applyMemberChanges(
  storedMember: UserDetailsAnswer,
  initialForm: MemberFormValue,
  editedForm: MemberFormValue,
): MemberUpdate {
  const storedProfile = MemberProfileMapper.fromUserProfile(storedMember.profile);
  const isRoleChanged = editedForm.role !== initialForm.role;
  const isAddressChanged = !isSameAddress(initialForm.address, editedForm.address);
  const newAddress = isAddressChanged ? editedForm.address : null;
  return {
    profile: {
      ...toProfileUpdate(storedProfile),
      ...listProfileChanges(initialForm.profile, editedForm.profile),
      role: isRoleChanged ? editedForm.role : UNCHANGED,
      non_us_country: newAddress ? newAddress.non_us_country : storedMember.profile.non_us_country,
    },
    emergency_address: newAddress ? MemberProfileMapper.getAddressUpdate(newAddress) : UNCHANGED,
    access_settings: applyNumberChanges(
      storedMember.access_settings,
      initialForm.access_settings,
      editedForm.access_settings,
    ),
  };
}

/**
 * Returns only the fields that the user has changed. If one forwarding number has changed, returns
 * all forwarding numbers.
 */
function listProfileChanges(
  initialValue: MemberProfileMapper.ProfileFormValue,
  editedValue: MemberProfileMapper.ProfileFormValue,
): Partial<UserDetailsUpdate['profile']> {
  const initialProfile = toProfileUpdate(initialValue);
  const editedProfile = toProfileUpdate(editedValue);
  const changedFields = objectKeys(editedProfile).filter(
    (field) => !deepEqual(initialProfile[field], editedProfile[field]),
  );
  return Object.fromEntries(changedFields.map((field) => [field, editedProfile[field]]));
}

export const toNewMember = ({ profile, role, access_settings }: MemberFormValue): MemberUpdate => ({
  profile: { ...toProfileUpdate(profile), role, non_us_country: false },
  emergency_address: null,
  access_settings,
});

/**
 * Applies the user's changes to the stored business numbers. Returns null if there is nothing to
 * save.
 */
function applyNumberChanges(
  storedAccess: AccessSettings,
  initialNumbers: NumbersAssignment | null,
  editedNumbers: NumbersAssignment | null,
): NumbersAssignment | null {
  if (!initialNumbers || !editedNumbers) return editedNumbers;
  const hasToggledAll = initialNumbers.all !== editedNumbers.all;
  if (hasToggledAll) return editedNumbers;
  if (editedNumbers.all) return UNCHANGED;

  const callChanges = diffByKey(initialNumbers.calls, editedNumbers.calls);
  const messageChanges = diffByKey(initialNumbers.messages, editedNumbers.messages);
  const hasAddedNumbers = callChanges.added.length > 0 || messageChanges.added.length > 0;
  const hasRemovedNumbers = callChanges.removed.length > 0 || messageChanges.removed.length > 0;
  if (!hasAddedNumbers && !hasRemovedNumbers) return UNCHANGED;

  const storedNumbers = toAccessSettingsUpdate(storedAccess);
  const hasColleagueAssignedAll = storedNumbers.all;
  if (hasColleagueAssignedAll && hasRemovedNumbers) return editedNumbers;
  if (hasColleagueAssignedAll) return UNCHANGED; // The member already has access to all numbers
  return {
    all: false,
    calls: applyListChanges(storedNumbers.calls, callChanges),
    messages: applyListChanges(storedNumbers.messages, messageChanges),
  };
}

const applyListChanges = (
  storedNumbers: readonly string[],
  { added, removed }: { added: string[]; removed: string[] },
): string[] => [...difference(storedNumbers, removed), ...difference(added, storedNumbers)];

/**
 * Converts the profile to the backend's format. An empty forwarding number becomes null instead of
 * being left out, because the backend identifies these numbers by position.
 */
function toProfileUpdate(
  value: MemberProfileMapper.ProfileFormValue,
): UserDetailsUpdate['profile'] {
  const { phones = [], ...otherFields } = MemberProfileMapper.getProfileUpdate(value);
  const allPhones = Array.from(
    { length: MemberProfileMapper.FORWARDING_COUNT },
    (_, index) => phones[index] ?? null,
  );
  return { ...otherFields, phones: allPhones };
}

export const isSameAddress = (
  left: EmergencyAddressSettings | null,
  right: EmergencyAddressSettings | null,
): boolean =>
  left?.non_us_country === right?.non_us_country &&
  deepEqual(
    copyEmergencyAddress(left?.emergency_address ?? null),
    copyEmergencyAddress(right?.emergency_address ?? null),
  );
