import { normalizePhone } from '@core/utils/phone-utils.model';
import { readAsBase64 } from '@core/utils/read-file.model';
import { copyEmergencyAddress } from '@data/user-details/address/emergency-address.model';
import {
  type EmergencyAddress,
  type EmergencyAddressSettings,
  NON_US_COUNTRY,
  type UserDetailsUpdate,
} from '@data/user-details/user-details.model';
import type { User } from '@data/users/user.model';

// Import this file with `import * as MemberProfileMapper`, because its names are unclear without
// this prefix.

export const FORWARDING_COUNT = 3;

export type ProfileFormValue = {
  /** The URL of the stored picture, a new file, or null for no picture. */
  avatar: string | File | null;
  firstName: string;
  lastName: string;
  login: string;
  email: string;
  /** Missing if the user may not change the extension. */
  extension?: string | null;
  /** The forwarding numbers. An empty field of the form becomes an empty string. */
  phones: string[];
  timezone: string;
};

export const fromUserProfile = (profile: User): ProfileFormValue => ({
  avatar: profile.avatars?.default_url ?? null,
  firstName: profile.first_name,
  lastName: profile.last_name,
  email: profile.email,
  login: profile.login,
  extension: profile.extension || null,
  phones: profile.phones,
  timezone: profile.timezone_id,
});

export const getProfileUpdate = ({
  firstName,
  lastName,
  email,
  extension,
  phones,
  timezone,
}: ProfileFormValue): UserDetailsUpdate['profile'] => ({
  first_name: firstName,
  last_name: lastName,
  email,
  ...(extension && { extension: normalizePhone(extension) }),
  phones: phones.map((phone) => (phone ? normalizePhone(phone) : null)),
  timezone_id: timezone,
});

export function getAddressUpdate(settings: EmergencyAddressSettings): EmergencyAddress | null {
  if (settings.non_us_country) {
    return {
      country: NON_US_COUNTRY,
      street_name: '',
      city: '',
      state_code: '',
      house_number: '',
      zip: '',
    };
  }
  return settings.emergency_address && copyEmergencyAddress(settings.emergency_address);
}

const UNCHANGED_PICTURE = null;
const REMOVED_PICTURE = '';

/** Returns null if the picture hasn't changed, and an empty string if it was removed. */
export async function getAvatarApiUpdate(
  avatar: ProfileFormValue['avatar'],
  initialAvatar: ProfileFormValue['avatar'],
): Promise<string | null> {
  if (avatar === initialAvatar) return UNCHANGED_PICTURE;
  return avatar instanceof File ? readAsBase64(avatar) : REMOVED_PICTURE;
}
