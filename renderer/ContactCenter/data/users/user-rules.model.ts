import type { ContactEventUser } from '@core/realtime/contact-operation-event.model';
import { joinFullName } from '@core/utils/text-utils.model';
import { type User, UserRole } from './user.model';

type Named = Partial<Pick<User, 'first_name' | 'last_name'>>;

export function getFullUserName(user: Named | null | undefined): string {
  return joinFullName(user?.first_name, user?.last_name);
}

export function matchesUserName(user: Named, text: string): boolean {
  return getFullUserName(user).toLowerCase().includes(text.trim().toLowerCase());
}

/**
 * Finds users by name or extension, and optionally by forwarding number or email address. Numbers
 * can be typed with spaces.
 */
export function filterUsers(
  users: readonly User[],
  text: string | null | undefined,
  { byForwarding = false, byEmail = false } = {},
): readonly User[] {
  if (!text) return users;
  const searchText = text.toLowerCase();
  const searchedNumber = searchText.replace(/\s/g, '');
  return users.filter(
    (user) =>
      getFullUserName(user).toLowerCase().includes(searchText) ||
      user.extension?.includes(searchedNumber) ||
      (byForwarding && user.phones.some((phone) => phone.includes(searchedNumber))) ||
      (byEmail && user.email.toLowerCase().includes(searchText)),
  );
}

/** Compares by character code. A missing name counts as equal to any other name. */
export function compareUsersByLastName(a: Named, b: Named): number {
  if (!a.last_name || !b.last_name || a.last_name === b.last_name) return 0;
  return a.last_name < b.last_name ? -1 : 1;
}

const roleNames: Record<UserRole, string> = {
  [UserRole.Unknown]: 'Unknown',
  [UserRole.SuperAdmin]: 'Super Admin',
  [UserRole.ResellerAdmin]: 'Reseller Admin',
  [UserRole.ResellerUser]: 'Reseller User',
  [UserRole.TenantAdmin]: 'Administrator',
  [UserRole.TenantManager]: 'Manager',
  [UserRole.TenantAgent]: 'Agent',
};
const resellerRoles: string[] = [
  UserRole.SuperAdmin,
  UserRole.ResellerAdmin,
  UserRole.ResellerUser,
];

export function isUserRole(role: string): role is UserRole {
  return Object.hasOwn(roleNames, role);
}

export function getUserRoleName(role: string): string {
  return isUserRole(role) ? roleNames[role] : roleNames[UserRole.Unknown];
}

export function isAdminRole(role: string): boolean {
  return role === UserRole.TenantAdmin || isResellerRole(role);
}

/** Whether users with this role manage other users. False for custom roles. */
export function isManagingRole(role: string): boolean {
  return role === UserRole.TenantManager || isAdminRole(role);
}

/**
 * Whether the role is for people who manage several tenants. Such roles don't belong to a tenant.
 */
export function isResellerRole(role: string): boolean {
  return resellerRoles.includes(role);
}

/** Returns the fields that an event updates in an existing user. */
export function mapUpdatedUser(record: ContactEventUser) {
  return {
    avatars: { default_url: record.AvatarUrl, small_url: record.AvatarUrl },
    email: record.Email,
    extension: record.Extension,
    first_name: record.FirstName,
    last_name: record.LastName,
    phones: record.Phones,
    role: record.Role,
    roleName: record.RoleName,
    timezone_id: record.TimezoneId,
    login: record.Login,
    last_login: record.LastLogin || undefined,
    disableSelfResetPassword: record.DisableSelfResetPassword,
    managerResetsPasswordMode: record.ManagerResetsPasswordMode,
    is_supervisor: record.IsSupervisor,
  } satisfies Partial<User>;
}

export function mapCreatedUser(record: ContactEventUser): User {
  return {
    ...mapUpdatedUser(record),
    id: record.Id,
    userGuid: record.UserGuid,
    created_at: new Date().toISOString(),
    is_me: false,
    is_legacy: false,
    non_us_country: false,
  };
}
