import type { OperationStatusCode } from '@core/utils/operation-status.model';
import { DateTime, Settings } from 'luxon';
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

/** The `country` in the address of a user outside the US, whose other fields are empty. */
export const NON_US_COUNTRY = 'NON_US';

/** The business numbers that a user may use. */
export type AccessSettings = {
  /** Whether the user may use every number. The lists are ignored then. */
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

/** Only the numbers are known of some users. */
export type UserDetails = Partial<UserDetailsAnswer> & { userGuid: string; id?: number };

export type UserAccess = { userGuid: string; access_settings: AccessSettings };
export type AccessAssociation = UserAccess & { id?: number };

export type NumbersAssignment = { all: boolean; calls: string[]; messages: string[] };
export type NumbersOperationType = 'assign' | 'unassign';

/** The body of a request that creates or changes a user. What is null stays as it is. */
export type UserDetailsUpdate = {
  /** An empty text removes the picture. */
  avatar_base64: string | null;
  profile: Partial<
    Pick<
      User,
      'first_name' | 'last_name' | 'email' | 'extension' | 'timezone_id' | 'non_us_country'
    >
  > & { phones?: (string | null)[]; role?: string | null };
  emergency_address: EmergencyAddress | null;
  access_settings: NumbersAssignment | null;
};

export type PasswordUpdate = { old_password: string; new_password: string };

/** The answer to a change of the time zone or the emergency address. */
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

/** Formats the address without its second line. */
export function formatEmergencyAddressLine(address: EmergencyAddress): string {
  const { house_number, street_name, city, state_code, zip, country } = address;
  return [`${house_number} ${street_name}`, city, state_code, zip, country].join(', ');
}

/** A text that means the same moment everywhere. */
const exactTime = /^\d{4}-\d\d-\d\dT[\d:.]+(Z|[+-]\d\d:\d\d)$/;

/**
 * Returns an empty text for anything that is no date. Without a format the date is short, without
 * a zone it is that of the user.
 */
export function formatUserDate(
  value: Date | DateTime | string | null | undefined,
  format?: string,
  zone = 'default',
  keepLocalTime = false,
): string {
  let date: DateTime | undefined;
  if (!keepLocalTime && typeof value === 'string' && exactTime.test(value)) {
    // Luxon takes much longer to read a text, and lists write hundreds of them at once.
    date = DateTime.fromMillis(Date.parse(value), { zone });
  } else if (value instanceof Date) date = DateTime.fromJSDate(value);
  else if (typeof value === 'string') date = DateTime.fromISO(value, { setZone: true });
  else if (DateTime.isDateTime(value)) date = value;
  if (!date?.isValid) return '';
  const localDate = date.setZone(zone, { keepLocalTime });
  return format ? localDate.toFormat(format) : localDate.toLocaleString(DateTime.DATE_SHORT);
}

/** Returns a function that writes a moment. Its formats are kept, since they are slow to create. */
function createFormat(options: Intl.DateTimeFormatOptions) {
  const formats = new Map<string, Intl.DateTimeFormat>();
  return (time: number, timeZone: string): string => {
    let format = formats.get(timeZone);
    if (!format) {
      format = new Intl.DateTimeFormat('en-US', { ...options, timeZone });
      formats.set(timeZone, format);
    }
    // The platform may put a narrow blank before "AM".
    return format.format(time).replace(/\s/g, ' ');
  };
}

const writeClock = createFormat({ hour: '2-digit', minute: '2-digit' });
const writeExactTime = createFormat({
  year: 'numeric',
  month: 'short',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
});

/**
 * Returns a moment as "Mar 5, 2026, 04:30:12 PM". It takes a fraction of the time of
 * `formatUserDate`, since a report writes dozens of them at once.
 */
export function formatExactTime(value: Date | DateTime | string, zone: string): string {
  if (typeof value === 'string' && !exactTime.test(value)) {
    return formatUserDate(value, 'MMM d, yyyy, hh:mm:ss a', zone);
  }
  const time = typeof value === 'string' ? Date.parse(value) : value.valueOf();
  return Number.isNaN(time) ? '' : writeExactTime(time, zone);
}

/**
 * Returns the time of day in the zone of the user, as "04:30 PM". It takes a fraction of the time of
 * `formatUserDate`, since a conversation writes hundreds of them at once.
 */
export function formatUserTime(value: Date | string | null | undefined): string {
  const time = value ? new Date(value).getTime() : NaN;
  return Number.isNaN(time) ? '' : writeClock(time, Settings.defaultZone.name);
}

/** Returns the known details with the changes of an answer. */
export function mergeUserDetails(
  details: UserDetails,
  { profile, access_settings, emergency_address }: Partial<UserDetailsAnswer>,
): UserDetails {
  const newProfile = profile ?? details.profile;
  const knownAddress = newProfile?.non_us_country ? null : details.emergency_address;
  return {
    ...details,
    profile: newProfile,
    access_settings: access_settings ?? details.access_settings,
    emergency_address: emergency_address ?? knownAddress,
  };
}
