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
  const initialProfile = toProfileUpdate(initialForm.profile);
  const editedProfile = toProfileUpdate(editedForm.profile);
  const changedFields = objectKeys(editedProfile).filter(
    (field) => !deepEqual(initialProfile[field], editedProfile[field]),
  );
  const isAddressChanged = !isSameAddress(initialForm.address, editedForm.address);
  const newAddress = isAddressChanged ? editedForm.address : null;
  return {
    profile: {
      ...toProfileUpdate(storedProfile),
      ...Object.fromEntries(changedFields.map((field) => [field, editedProfile[field]])),
      role: editedForm.role === initialForm.role ? null : editedForm.role,
      non_us_country: (newAddress ?? storedMember.profile).non_us_country,
    },
    emergency_address: newAddress && MemberProfileMapper.getAddressUpdate(newAddress),
    access_settings: applyNumberChanges(
      storedMember.access_settings,
      initialForm.access_settings,
      editedForm.access_settings,
    ),
  };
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
  const storedNumbers = toAccessSettingsUpdate(storedAccess);
  const calls = diffByKey(initialNumbers.calls, editedNumbers.calls);
  const messages = diffByKey(initialNumbers.messages, editedNumbers.messages);
  const hasRemoved = calls.removed.length + messages.removed.length > 0;
  const hasAdded = calls.added.length + messages.added.length > 0;
  if (initialNumbers.all === editedNumbers.all) {
    if (editedNumbers.all || (!hasRemoved && !hasAdded)) return null;
    if (storedNumbers.all && !hasRemoved) return null; // A colleague has already assigned all numbers
  }
  // With `all`, the lists don't contain every number, so changes can't be merged into them.
  if (initialNumbers.all || editedNumbers.all || storedNumbers.all) return editedNumbers;
  const applyTo = (numbers: string[], { added, removed }: typeof calls) => [
    ...difference(numbers, removed),
    ...difference(added, numbers),
  ];
  return {
    all: false,
    calls: applyTo(storedNumbers.calls, calls),
    messages: applyTo(storedNumbers.messages, messages),
  };
}

/**
 * Converts the profile to the backend's format. An empty forwarding number becomes null instead of
 * being left out, because the backend identifies these numbers by position.
 */
function toProfileUpdate(
  value: MemberProfileMapper.ProfileFormValue,
): UserDetailsUpdate['profile'] {
  const { phones = [], ...profile } = MemberProfileMapper.getProfileUpdate(value);
  const { FORWARDING_COUNT: length } = MemberProfileMapper;
  return { ...profile, phones: Array.from({ length }, (_, place) => phones[place] ?? null) };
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
