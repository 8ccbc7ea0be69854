import type { IsoText } from '@core/utils/iso-text.model';

/** The roles that every tenant has; a user's `role` may also be the id of a custom role. */
export const UserRole = {
  Unknown: 'undefined',
  SuperAdmin: 'SuperAdmin',
  ResellerAdmin: 'ResellerAdmin',
  ResellerUser: 'ResellerUser',
  TenantAdmin: 'TenantAdmin',
  TenantManager: 'TenantManager',
  TenantAgent: 'TenantAgent',
} as const;
export type UserRole = (typeof UserRole)[keyof typeof UserRole];

/** A mark on a person that the user icon shows. */
export const UserState = { VIP: 'vip', Blocked: 'blocked' } as const;
export type UserState = (typeof UserState)[keyof typeof UserState];

/** A user of the tenant; deleted ones stay, so that their history keeps its names. */
export type User = {
  /** The users API identifies users by `id`, as text; everything else uses `userGuid`. */
  id: number;
  userGuid: string;
  login: string;
  email: string;
  first_name: string;
  last_name: string;
  extension?: string;
  /** Forwarding numbers. */
  phones: string[];
  /** A `UserRole`, or the id of a custom role. */
  role: string;
  roleName?: string;
  timezone_id: string;
  avatars?: { default_url?: string; small_url?: string };
  is_me: boolean;
  is_supervisor: boolean;
  /** Whether the user still has a role of the former permission model. */
  is_legacy: boolean;
  is_deleted?: boolean;
  created_at: IsoText;
  /** Absent before the first sign-in. */
  last_login?: IsoText;
  /** Whether the emergency location is outside the US. */
  non_us_country: boolean;
  disableSelfResetPassword: boolean;
  /** "SetPassword" when a manager sets a new password instead of sending a reset. */
  managerResetsPasswordMode: string;
};
