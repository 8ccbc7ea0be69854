export type BasicAccess = 'none' | 'view' | 'edit';
export type SupervisorAccess = 'none' | 'full';
export type CallsScope = 'none' | 'personal' | 'callingGroup' | 'specificNumbers' | 'all';
export type NumbersListKind = 'archive' | 'selected';
export type MediaAccess = 'none' | 'viewAll' | 'viewPersonal';
export type InteractionsAccess = 'none' | 'viewPersonal' | 'viewAll';
export type ReportsAccess = 'none' | 'viewAll' | 'viewBasic' | 'export';
export type BusinessNumbersAccess = 'none' | 'view' | 'add' | 'edit' | 'delete';
export type UserOperation = 'edit' | 'invite' | 'delete' | 'view';
export type UserRolesScope = 'none' | 'agent' | 'manager' | 'admin' | 'custom' | 'all';
export type ApiIntegrationAccess = 'none' | 'view' | 'editApiAndKeys' | 'editWebhooks';
export type AccountAccess = 'none' | 'view' | 'editSubscription' | 'refill';

/** A role with its permissions. Each list contains the rights for one area. */
export type Role = {
  /** A `UserRole` for the default roles, "NEW_ROLE" before the first save. */
  id: string;
  /** Whether the signed-in user has all rights of this role. Otherwise, they can't assign it. */
  isCovered: boolean;
  name: string;
  callflows: BasicAccess[];
  supervisorWorkplace: SupervisorAccess[];
  calls: { scope: CallsScope; numbers: RoleNumber[] };
  media: MediaAccess[];
  interactions: InteractionsAccess[];
  isDefault: boolean;
  reports: ReportsAccess[];
  campaigns: BasicAccess[];
  lists: BasicAccess[];
  businessNumbers: BusinessNumbersAccess[];
  profile: BasicAccess[];
  /** Which operations on other users the role allows, and for which kinds of users. */
  users: { forRoles: UserRolesScope[]; operations: UserOperation[] };
  groups: BasicAccess[];
  roles: BasicAccess[];
  statuses: BasicAccess[];
  apiIntegration: ApiIntegrationAccess[];
  crmIntegrations: BasicAccess[];
  contacts: BasicAccess[];
  account: AccountAccess[];
};

/** "archive" marks a number that the role no longer has access to. */
export type RoleNumber = { number: string; accessType: NumbersListKind };

/** The body of a request that saves a role. Archived numbers are left out. */
export type RoleUpdate = Omit<Role, 'calls' | 'isCovered' | 'isDefault'> & {
  calls: { scope: CallsScope; numbers: string[] };
};
