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

/** What the sections of the form hold. */
export type MemberFormValue = {
  profile: MemberProfileMapper.ProfileFormValue;
  address: EmergencyAddressSettings | null;
  access_settings: NumbersAssignment | null;
  role: string | null;
};

/** What is sent about a member, but for the picture. */
export type MemberUpdate = Omit<UserDetailsUpdate, 'avatar_base64'>;

/**
 * Lays what the user has changed in the form since it was opened over the member as the service has
 * them now, so that nobody's work is undone.
 */
export function layChangesOver(
  stored: UserDetailsAnswer,
  opened: MemberFormValue,
  edited: MemberFormValue,
): MemberUpdate {
  const current = readProfile(MemberProfileMapper.fromUserProfile(stored.profile));
  const [before, after] = [readProfile(opened.profile), readProfile(edited.profile)];
  const changed = objectKeys(after).filter((field) => !deepEqual(before[field], after[field]));
  const changes = Object.fromEntries(changed.map((field) => [field, after[field]]));
  const address = isSameAddress(opened.address, edited.address) ? null : edited.address;
  return {
    profile: {
      ...current,
      ...changes,
      role: edited.role === opened.role ? null : edited.role,
      non_us_country: (address ?? stored.profile).non_us_country,
    },
    emergency_address: address && MemberProfileMapper.getAddressUpdate(address),
    access_settings: layNumbersOver(
      stored.access_settings,
      opened.access_settings,
      edited.access_settings,
    ),
  };
}

export const toNewMember = ({ profile, role, access_settings }: MemberFormValue): MemberUpdate => ({
  profile: { ...readProfile(profile), role, non_us_country: false },
  emergency_address: null,
  access_settings,
});

/** Returns null unless the user has changed the numbers. */
function layNumbersOver(
  settings: AccessSettings,
  opened: NumbersAssignment | null,
  edited: NumbersAssignment | null,
): NumbersAssignment | null {
  if (!opened || !edited) return edited;
  const stored = toAccessSettingsUpdate(settings);
  const calls = diffByKey(opened.calls, edited.calls);
  const messages = diffByKey(opened.messages, edited.messages);
  const isSmaller = calls.removed.length + messages.removed.length > 0;
  const isLarger = calls.added.length + messages.added.length > 0;
  if (opened.all === edited.all) {
    if (edited.all || (!isSmaller && !isLarger)) return null;
    if (stored.all && !isSmaller) return null; // a colleague has given them all
  }
  // The lists don't say what "all" holds.
  if (opened.all || edited.all || stored.all) return edited;
  const layOver = (numbers: string[], { added, removed }: typeof calls) => [
    ...difference(numbers, removed),
    ...difference(added, numbers),
  ];
  return {
    all: false,
    calls: layOver(stored.calls, calls),
    messages: layOver(stored.messages, messages),
  };
}

/** The service tells the forwarding numbers apart by their places, so empty ones count too. */
function readProfile(value: MemberProfileMapper.ProfileFormValue): UserDetailsUpdate['profile'] {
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
