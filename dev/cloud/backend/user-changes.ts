/*
 * Holds the steps for creating, editing and deleting users, shared by the routes that need them.
 * Saving an edit validates it against the other users, drops a refused emergency address, builds a
 * changed copy and stores it. User objects are replaced rather than modified, which lets the code
 * compare the stored version with the new one to see who needs an event about rights. Deleted
 * users stay in the map with a flag.
 */
import { randomUUID } from 'node:crypto';
import { Refusal } from '../http/router.ts';
import { type Shaped } from '../http/shape.ts';
import { toUserRecord } from '../records/user-records.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { statusIdOf } from '../scenario/statuses.ts';
import { everyNumber, type NumberAccess, type User } from '../scenario/users.ts';
import { findAddressProblem } from './address-provider.ts';
import { type userUpdate } from './user-shapes.ts';

export type UserUpdate = Shaped<typeof userUpdate>;
type ChangeError = { error_code: string; message: string; attempted_value: string };

const createError = (code: string, message: string, value: string): ChangeError => ({
  error_code: code,
  message,
  attempted_value: value,
});

/**
 * No user holds these, but validation reports them as taken.
 */
export const reservedExtensions = ['211', '311', '411', '511', '611', '711', '811', '911', '933'];

const toAccessNumbers = (numbers: string[]) =>
  numbers.map((number) => ({ number, access_type: 'selected' }));

export const toAccessRecord = ({ all, calls, messages }: NumberAccess) => ({
  all,
  calls: toAccessNumbers(calls),
  messages: toAccessNumbers(messages),
});

export const toUserDetails = (scenario: Scenario, user: User, viewer: User, origin: string) => ({
  profile: toUserRecord(scenario, user, viewer, origin),
  access_settings: toAccessRecord(user.access),
  emergency_address: user.emergencyAddress,
});

/** Returns the validation errors that the member editor shows next to its fields. */
export function findValidationErrors(
  scenario: Scenario,
  { profile }: UserUpdate,
  editedUserGuid?: string,
): ChangeError[] {
  // Leaves out the edited user, whose own email, extension and phones would otherwise count as
  // taken. Without a guid, as for a new user, everyone who isn't deleted is compared.
  const otherUsers = [...scenario.users.values()].filter(
    (user) => !user.isDeleted && user.guid !== editedUserGuid,
  );
  const { email, phones = [], role } = profile;
  const extension = profile.extension ?? '';
  const errors: ChangeError[] = [];
  // Stored addresses are expected in lower case, which is how `applyUpdate` saves them, so just
  // the new one is converted.
  if (email && otherUsers.some((user) => user.email === email.toLowerCase())) {
    errors.push(createError('LoginOccupied', 'This email address is already in use', email));
  }
  const isExtensionTaken =
    reservedExtensions.includes(extension) ||
    otherUsers.some((user) => user.extension === extension);
  // An empty string means no extension. Without this condition, two users without one would
  // collide.
  if (extension !== '' && isExtensionTaken) {
    errors.push(createError('ExtensionOccupied', 'Extension already taken', extension));
  }
  for (const phone of phones) {
    // Empty entries are skipped here, and `applyUpdate` later drops the null ones.
    const phoneError = phone ? findPhoneError(scenario, phone, otherUsers) : null;
    if (phoneError) errors.push(phoneError);
  }
  if (role && !scenario.roles.has(role)) {
    errors.push(createError('RoleNotFound', 'Role not found', role));
  }
  return errors;
}

/**
 * Returns the first problem, so a phone causes at most one error even if several rules apply.
 */
function findPhoneError(
  { settings, numbers }: Scenario,
  phone: string,
  otherUsers: User[],
): ChangeError | null {
  if (!phone.startsWith('+1') && !settings.allowsInternationalCalls) {
    return createError('InternationalPhoneNotAllowed', 'International calls are off', phone);
  }
  if (numbers.has(phone)) {
    return createError('PhoneIsBusinessNumber', 'You cannot use a business phone number', phone);
  }
  if (otherUsers.some((user) => user.phones.includes(phone))) {
    return createError('PhoneOccupied', 'This phone number already exists on your account', phone);
  }
  return null;
}

/** Returns the user's new picture. An empty string removes the picture, and null keeps it. */
function chooseAvatar(
  currentAvatar: User['avatar'],
  newAvatar: string | null | undefined,
): User['avatar'] {
  if (newAvatar === '') return null;
  // Null and undefined both keep the current picture. The empty string has to be handled first,
  // because it's falsy too and would otherwise keep the picture.
  return newAvatar ? Buffer.from(newAvatar, 'base64') : currentAvatar;
}

/** Returns the user with a new role. Administrators also get access to all business numbers. */
export const withRole = (user: User, roleId: string): User => ({
  ...user,
  roleId,
  isLegacy: false,
  access: roleId === 'TenantAdmin' ? everyNumber : user.access,
});

/**
 * Removes the emergency address from the update if the provider rejects the address. The user then
 * keeps the old address, and the result contains the provider's error.
 */
function removeRefusedAddress(update: UserUpdate): { update: UserUpdate; errors: ChangeError[] } {
  const { emergency_address: address, profile } = update;
  // The provider isn't asked about users whom the update places outside the US, since
  // `applyUpdate` stores no address for them.
  const problem = address && !profile.non_us_country ? findAddressProblem(address) : null;
  // Setting the address to null makes `applyUpdate` fall back to the stored one, while the other
  // changes go ahead.
  if (!problem) return { update, errors: [] };
  return {
    update: { ...update, emergency_address: null },
    errors: [createError('AddressProviderError', problem, '')],
  };
}

/**
 * Returns a changed copy and stores nothing. Null or undefined in the update keeps the old value,
 * whereas an empty string replaces it, so an extension of "" removes the extension.
 */
export function applyUpdate(user: User, update: UserUpdate): User {
  const {
    profile,
    emergency_address: address,
    access_settings: access,
    avatar_base64: avatar,
  } = update;
  // Worked out first because it also decides the address: a user outside the US loses the stored
  // one, even if the update doesn't mention it.
  const isOutsideUs = profile.non_us_country ?? user.isOutsideUs;
  const changed = {
    ...user,
    firstName: profile.first_name ?? user.firstName,
    lastName: profile.last_name ?? user.lastName,
    email: profile.email?.toLowerCase() ?? user.email,
    extension: profile.extension ?? user.extension,
    phones: profile.phones?.flatMap((phone) => phone ?? []) ?? user.phones,
    timezone: profile.timezone_id ?? user.timezone,
    isOutsideUs,
    emergencyAddress: isOutsideUs ? null : (address ?? user.emergencyAddress),
    access: access ?? user.access,
    avatar: chooseAvatar(user.avatar, avatar),
  };
  // The role comes last, because the access that administrators get must win over the access
  // settings in the same update.
  return profile.role ? withRole(changed, profile.role) : changed;
}

/**
 * Saves the update, but leaves out an emergency address that the provider rejects. Any other error
 * rejects the whole update.
 */
export function saveUser<Details>(
  scenario: Scenario,
  user: User,
  given: UserUpdate,
  toDetails: (changed: User) => Details,
): { status: string; data: Details; errors?: ChangeError[] } {
  // Runs before anything is stored, so a refused update leaves the user untouched.
  const validationErrors = findValidationErrors(scenario, given, user.guid);
  if (validationErrors.length > 0) {
    throw new Refusal(400, { status: 'fupd', errors: validationErrors });
  }
  const { update, errors } = removeRefusedAddress(given);
  const changed = applyUpdate(user, update);
  changeUsers(scenario, [changed]);
  const data = toDetails(changed);
  // "pupd" tells the client that all but the emergency address was saved, and the errors say why.
  return errors.length > 0 ? { status: 'pupd', data, errors } : { status: 'upd', data };
}

/**
 * Builds the user without storing it, which is left to `addUser`. Deleted users remain in the map
 * and count for the highest id, so ids aren't reused: 1, 2 and 5 lead to 6. At least one user must
 * exist, because the maximum of nothing is -Infinity. The random password is a placeholder that
 * nobody has been told.
 */
export const createBlankUser = (scenario: Scenario): User => ({
  id: Math.max(...[...scenario.users.values()].map(({ id }) => id)) + 1,
  guid: randomUUID(),
  email: '',
  password: randomUUID(),
  hasTwoFactor: false,
  firstName: '',
  lastName: '',
  extension: '',
  phones: [],
  roleId: 'TenantAgent',
  access: { all: false, calls: [], messages: [] },
  timezone: 'America/Chicago',
  emergencyAddress: null,
  isOutsideUs: false,
  avatar: null,
  ringtone: '00_Ringtone_Default.mp3',
  onboardingState: 1,
  createdAt: new Date(),
  lastLogin: null,
  isDeleted: false,
  isLegacy: false,
  mayChangePassword: true,
  passwordHelp: 'SetPassword',
});

/** Adds a user with a new telephone line and the status "Offline". */
export function addUser(scenario: Scenario, user: User): void {
  const { users, lines, statuses, events } = scenario;
  users.set(user.guid, user);
  // The line's name depends on the id, so user 12 gets "line12". Two users with the same id would
  // overwrite each other's line.
  const sipUser = `line${user.id}`;
  lines.set(sipUser, { sipUser, sipPassword: randomUUID(), userGuid: user.guid });
  statuses.active.set(user.guid, {
    statusId: statusIdOf('offline'),
    changedAt: user.createdAt,
    innerPresence: null,
  });
  // The events come after the user, line and status are stored, so that listeners find all three.
  events.emit('users', { created: [user] });
  events.emit('statuses', [user.guid]);
}

/**
 * Stores changed users and notifies all open pages. Users whose role or business numbers changed
 * also get an event about their new rights.
 */
export function changeUsers(scenario: Scenario, changedUsers: User[]): void {
  const { users, events } = scenario;
  // Has to run before the users are stored, since it needs their previous versions.
  const usersWithNewRights = changedUsers.filter(({ guid, roleId, access }) => {
    const previous = users.get(guid);
    // Access is compared by identity, not by content. An update without access settings reuses the
    // same object and counts as unchanged, while new settings count as a change even if they list
    // the same numbers. A user who wasn't stored before also counts as changed.
    return previous?.roleId !== roleId || previous.access !== access;
  });
  changedUsers.forEach((user) => users.set(user.guid, user));
  events.emit('users', { updated: changedUsers });
  usersWithNewRights.forEach(({ guid }) => events.emit('rights', guid));
}

/**
 * Flags copies of the users instead of removing them, so their ids and guids stay known. Other
 * code has to check `isDeleted`, as the validation above does, which frees their email, extension
 * and phones for others. Their lines and current statuses aren't touched here.
 */
export function deleteUsers(scenario: Scenario, users: User[]): void {
  const deleted = users.map((user) => ({ ...user, isDeleted: true }));
  deleted.forEach((user) => scenario.users.set(user.guid, user));
  scenario.events.emit('users', { deleted });
}
