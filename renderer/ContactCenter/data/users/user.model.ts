import type { IsoText } from '@core/utils/iso-text.model';

/** The built-in roles. The `role` of a user can also be the id of a custom role. */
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

/** VIP clients and blocked clients have an icon on their avatar. */
export const UserState = { VIP: 'vip', Blocked: 'blocked' } as const;
export type UserState = (typeof UserState)[keyof typeof UserState];

/** A user of the tenant. Deleted users are kept, so that their calls still show a name. */
export type User = {
  /** The backend's numeric id, for example for requests to the users API. */
  id: number;
  /** Other records, such as calls and statuses, refer to users by this guid. */
  userGuid: string;
  login: string;
  email: string;
  first_name: string;
  last_name: string;
  extension?: string;
  /** The user's forwarding numbers. */
  phones: string[];
  /** A `UserRole`, or the id of a custom role. */
  role: string;
  roleName?: string;
  timezone_id: string;
  avatars?: { default_url?: string; small_url?: string };
  is_me: boolean;
  is_supervisor: boolean;
  /** Whether the user has a role from the old permission model. */
  is_legacy: boolean;
  is_deleted?: boolean;
  created_at: IsoText;
  /** Absent before the first sign-in. */
  last_login?: IsoText;
  /** Whether the user lives outside the US and Canada, and so has no emergency address. */
  non_us_country: boolean;
  disableSelfResetPassword: boolean;
  /**
   * "SetPassword" if managers choose the user's new password. Otherwise, managers send the user a
   * password reset message.
   */
  managerResetsPasswordMode: string;
};
