import type { OperationStatusCode } from '@core/utils/operation-status.model';
import type { User } from '../users/user.model';
import { isAdminRole } from '../users/user-rules.model';

export type EmergencyAddress = {
  house_number: string;
  street_name: string;
  address_line_2?: string;
  city: string;
  state_code: string;
  zip: string;
  country: string;
};

export type EmergencyAddressSettings = {
  non_us_country: boolean;
  emergency_address: EmergencyAddress | null;
};

/** The `country` of users outside the US and Canada. Their other address fields are empty. */
export const NON_US_COUNTRY = 'NON_US';

/** The business numbers that a user may use. */
export type AccessSettings = {
  /** Whether the user may use every number. If true, `calls` and `messages` are ignored. */
  all: boolean;
  calls: AccessNumber[];
  messages: AccessNumber[];
};
export type AccessNumber = { number: string; access_type?: 0 | 'selected' | 'Archived' };

export type UserDetailsAnswer = {
  profile: User;
  access_settings: AccessSettings;
  emergency_address: EmergencyAddress | null;
};

/** For some users, only the access settings have been loaded. */
export type UserDetails = Partial<UserDetailsAnswer> & { userGuid: string; id?: number };

export type UserAccess = { userGuid: string; access_settings: AccessSettings };
export type AccessAssociation = UserAccess & { id?: number };

export type NumbersAssignment = { all: boolean; calls: string[]; messages: string[] };
export type NumbersOperationType = 'assign' | 'unassign';

/** The body of a request that creates or changes a user. Fields that are null stay unchanged. */
export type UserDetailsUpdate = {
  /** An empty string removes the picture. */
  avatar_base64: string | null;
  profile: Partial<
    Pick<
      User,
      'first_name' | 'last_name' | 'email' | 'extension' | 'timezone_id' | 'non_us_country'
    >
  > & {
    /** One entry for each forwarding number in the form. An empty field is null. */
    phones?: (string | null)[];
    role?: string | null;
  };
  emergency_address: EmergencyAddress | null;
  access_settings: NumbersAssignment | null;
};

export type PasswordUpdate = { old_password: string; new_password: string };

/** The response to changing the user's time zone or emergency address. */
export type UserUpdateAnswer = {
  status: Extract<OperationStatusCode, 'nochanges' | 'upd' | 'fupd'>;
  errors?: { error_code: string; message?: string }[];
};

export const UserTexts = {
  RESTRICTED_FOR_OWIN_PROFILE: 'Unavailable for your own profile',
  ADMIN_PERMISSIONS_NOTICE: 'The default Administrator role has access to all business numbers',
} as const;

export function getBulkOperationsLimitText(limit: number): string {
  return `You can perform bulk operations for up to ${limit} users at a time`;
}

export function getOnboardingWelcomeText({ role }: Pick<User, 'role'>): string {
  return isAdminRole(role)
    ? 'Invite your team, create call flows, launch outbound campaigns, and analyze reports to optimize your call center performance'
    : "Let's walk through your account to introduce you to the system";
}

/** Formats the address without `address_line_2`. */
export function formatEmergencyAddressLine(address: EmergencyAddress): string {
  const { house_number, street_name, city, state_code, zip, country } = address;
  return [`${house_number} ${street_name}`, city, state_code, zip, country].join(', ');
}

/** Merges the changes from a response into the stored details. */
export function mergeUserDetails(
  details: UserDetails,
  { profile, access_settings, emergency_address }: Partial<UserDetailsAnswer>,
): UserDetails {
  const mergedProfile = profile ?? details.profile;
  const isOutsideUs = mergedProfile?.non_us_country;
  const remainingAddress = isOutsideUs ? null : details.emergency_address;
  return {
    ...details,
    profile: mergedProfile,
    access_settings: access_settings ?? details.access_settings,
    emergency_address: emergency_address ?? remainingAddress,
  };
}
