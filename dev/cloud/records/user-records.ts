import { drawPortrait } from '../media/portraits.ts';
import { type Role } from '../scenario/roles.ts';
import { type Scenario } from '../scenario/scenario.ts';
import { type User } from '../scenario/users.ts';

const isSupervisor = ({ roles }: Scenario, { roleId }: User): boolean =>
  roles.get(roleId)?.supervisorWorkplace.includes('full') ?? false;

export const avatarPath = '/v4/media/avatars';

/**
 * Converts a user to the format used in REST responses. Links in the record start with `origin`.
 */
export function toUserRecord(scenario: Scenario, user: User, viewer: User, origin: string) {
  const hasPicture = user.avatar !== null && !user.isDeleted;
  // A new picture needs a new URL, because browsers cache the old picture.
  const pictureVersion = user.avatar?.length;
  const pictureUrl = `${origin}${avatarPath}/${user.guid}?size=${pictureVersion}`;
  return {
    id: user.id,
    userGuid: user.guid,
    login: user.email,
    email: user.email,
    first_name: user.firstName,
    last_name: user.lastName,
    extension: user.extension,
    phones: user.phones,
    role: user.roleId,
    roleName: scenario.roles.get(user.roleId)?.name,
    timezone_id: user.timezone,
    ...(hasPicture && { avatars: { default_url: pictureUrl, small_url: pictureUrl } }),
    is_me: user.guid === viewer.guid,
    is_supervisor: isSupervisor(scenario, user),
    is_legacy: user.isLegacy,
    is_deleted: user.isDeleted,
    created_at: user.createdAt.toISOString(),
    last_login: user.lastLogin?.toISOString(),
    non_us_country: user.isOutsideUs,
    disableSelfResetPassword: !user.mayChangePassword,
    managerResetsPasswordMode: user.passwordHelp,
  };
}

type WrittenRecord = { role: Role | undefined; origin: string; text: string };
const writtenRecords = new WeakMap<User, WrittenRecord>();

/**
 * Returns the user as JSON, which is cached because the page loads thousands of users at startup.
 */
export function writeUserRecord(
  scenario: Scenario,
  user: User,
  viewer: User,
  origin: string,
): string {
  const write = () => JSON.stringify(toUserRecord(scenario, user, viewer, origin));
  const isMarkedAsViewer = user.guid === viewer.guid;
  if (isMarkedAsViewer) return write();
  const role = scenario.roles.get(user.roleId);
  const cachedRecord = writtenRecords.get(user);
  if (cachedRecord?.role === role && cachedRecord?.origin === origin) return cachedRecord.text;
  const text = write();
  writtenRecords.set(user, { role, origin, text });
  return text;
}

const toAvatarUrl = (user: User): string | undefined => {
  if (user.avatar === 'drawn') {
    return `data:image/svg+xml;base64,${Buffer.from(drawPortrait(user)).toString('base64')}`;
  }
  return user.avatar ? `data:image/png;base64,${user.avatar.toString('base64')}` : undefined;
};

/**
 * Converts a user to the format used in realtime events. The event contains the picture itself
 * instead of a link, because some pages reach the cloud at a different address.
 */
export function toUserEventRecord(scenario: Scenario, user: User) {
  return {
    Id: user.id,
    UserGuid: user.guid,
    Login: user.email,
    Email: user.email,
    FirstName: user.firstName,
    LastName: user.lastName,
    Extension: user.extension,
    Phones: user.phones,
    Role: user.roleId,
    RoleName: scenario.roles.get(user.roleId)?.name,
    TimezoneId: user.timezone,
    AvatarUrl: toAvatarUrl(user),
    LastLogin: user.lastLogin?.toISOString(),
    IsSupervisor: isSupervisor(scenario, user),
    DisableSelfResetPassword: !user.mayChangePassword,
    ManagerResetsPasswordMode: user.passwordHelp,
  };
}
