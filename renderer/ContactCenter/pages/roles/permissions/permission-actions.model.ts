/*
 * Reduces the lists of rights that are saved with a role to single values that the role pages can
 * show. The `resulting…` functions for actions pick one access level, while the `progress…`
 * functions tell whether an area is granted in full, in part or not at all. Areas with separate
 * edit rights share two factories, which take their option lists from the texts model, so a change
 * to those lists changes the results here. `resultingProgress` then merges the marks of several
 * areas into one. All functions are pure and don't depend on the order of the rights.
 */
import type {
  AccountAccess,
  ApiIntegrationAccess,
  BasicAccess,
  BusinessNumbersAccess,
  InteractionsAccess,
  ReportsAccess,
  Role,
  SupervisorAccess,
  UserOperation,
  UserRolesScope,
} from '@data/roles/role.model';
import {
  AccountEditOptions,
  ApiEditOptions,
  NumbersEditOptions,
  UserEditOperations,
} from './permission-texts.model';

/** Whether a role has none, some or all of the rights in an area. */
export type PermissionProgress = 'none' | 'partial' | 'full';

type Rights<Value> = readonly Value[];
type TeamRights = Pick<Role, 'users' | 'groups' | 'roles' | 'statuses'>;
type IntegrationRights = { api: Role['apiIntegration']; crm: Role['crmIntegrations'] };

/**
 * Returns the first of the values that the role has, or the last value if the role has none of
 * them. Pass the strongest value first and the default last.
 */
const findStrongest = <Value extends string>(
  rights: Rights<Value>,
  ...values: [...Value[], Value]
): Value => values.find((value) => rights.includes(value)) ?? (values.at(-1) as Value);

/**
 * False for empty `values`, whereas `hasAll` is true for them.
 */
const hasAny = <Value>(rights: Rights<Value>, values: Rights<Value>) =>
  values.some((value) => rights.includes(value));
const hasAll = <Value>(rights: Rights<Value>, values: Rights<Value>) =>
  values.every((value) => rights.includes(value));

/**
 * Returns a function that reduces the rights in an area to "edit", "view" or "none". Any of the
 * `editOptions` counts as "edit".
 */
const resultingActionOf =
  <Value extends string>(editOptions: Rights<Value>) =>
  (rights: Rights<Value | 'view'>): BasicAccess => {
    // Edit rights are tested before "view" because a role can have both: `['view', 'refill']` must
    // give "edit" for the account area.
    if (hasAny<string>(rights, editOptions)) return 'edit';
    return rights.includes('view') ? 'view' : 'none';
  };
/**
 * "Full" depends on the edit options alone, so `['edit', 'add', 'delete']` is full for numbers
 * even without "view". `['view']` or `['add']` gives "partial".
 */
const progressOf =
  <Value extends string>(editOptions: Rights<Value>) =>
  (rights: Rights<Value | 'view'>): PermissionProgress => {
    if (hasAll<string>(rights, editOptions)) return 'full';
    return hasAny<string>(rights, [...editOptions, 'view']) ? 'partial' : 'none';
  };

export const resultingBasicAction = (rights: Rights<BasicAccess>): BasicAccess =>
  findStrongest(rights, 'edit', 'view', 'none');

export const resultingSupervisorAction = (rights: Rights<SupervisorAccess>): SupervisorAccess =>
  findStrongest(rights, 'full', 'none');

export const resultingInteractionsAction = (
  rights: Rights<InteractionsAccess>,
): InteractionsAccess => findStrongest(rights, 'viewAll', 'viewPersonal', 'none');

/**
 * Ignores "export", so a role with just that right gets "none" here, although
 * `resultingBasicActionForReports` returns "view" for it.
 */
export const resultingReportAction = (rights: Rights<ReportsAccess>): ReportsAccess =>
  findStrongest(rights, 'viewAll', 'viewBasic', 'none');

export const resultingBasicActionForReports = (rights: Rights<ReportsAccess>): BasicAccess =>
  hasAny(rights, ['viewBasic', 'export', 'viewAll']) ? 'view' : 'none';

export const resultingBasicActionForNumbers =
  resultingActionOf<BusinessNumbersAccess>(NumbersEditOptions);
export const resultingBasicActionForUsers = resultingActionOf<UserOperation>(UserEditOperations);
export const resultingBasicActionForApi = resultingActionOf<ApiIntegrationAccess>(ApiEditOptions);
export const resultingBasicActionForAccount = resultingActionOf<AccountAccess>(AccountEditOptions);

export function progressByBasicActions(rights: Rights<BasicAccess>): PermissionProgress {
  // The length check is needed because `every` is true for an empty list, which would mark a role
  // without rights as "full". One weaker right is enough to prevent "full": `['view', 'edit']` is
  // "partial".
  if (rights.length > 0 && rights.every((right) => right === 'edit')) return 'full';
  return hasAny(rights, ['view', 'edit']) ? 'partial' : 'none';
}

export const progressBySupervisorAction = (rights: Rights<SupervisorAccess>): PermissionProgress =>
  rights.includes('full') ? 'full' : 'none';

/**
 * Being able to download doesn't count without a kind of report: `['export']` gives "none",
 * `['viewAll']` gives "partial", and both together give "full".
 */
export function progressByReportAction(rights: Rights<ReportsAccess>): PermissionProgress {
  if (hasAll(rights, ['viewAll', 'export'])) return 'full';
  return hasAny(rights, ['viewBasic', 'viewAll']) ? 'partial' : 'none';
}

export const progressByNumberAction = progressOf<BusinessNumbersAccess>(NumbersEditOptions);
export const progressByApiActions = progressOf<ApiIntegrationAccess>(ApiEditOptions);
export const progressByAccountActions = progressOf<AccountAccess>(AccountEditOptions);
const progressByUserOperations = progressOf<UserOperation>(UserEditOperations);

/** Returns "partial" for a role that has all rights for members but can't manage administrators. */
export function progressByTeamActions(
  operations: Rights<UserOperation>,
  forRoles: Rights<UserRolesScope>,
): PermissionProgress {
  const grantedShare = progressByUserOperations(operations);
  // The admin scope can only lower "full" to "partial". It never raises a mark, so a role with the
  // scope "all" but no operations stays "none".
  const includesAdmins = hasAny(forRoles, ['all', 'admin']);
  return grantedShare === 'full' && !includesAdmins ? 'partial' : grantedShare;
}

/**
 * A mix of "none" and "full" is "partial". An empty list would give "full", so pass at least one
 * mark.
 */
export function resultingProgress(marks: readonly PermissionProgress[]): PermissionProgress {
  if (marks.every((mark) => mark === 'full')) return 'full';
  return marks.some((mark) => mark !== 'none') ? 'partial' : 'none';
}

/**
 * Members are marked separately because their progress depends on both the operations and the
 * roles that these apply to. The other three areas use basic access levels.
 */
export const progressOfTeam = ({ users, groups, roles, statuses }: TeamRights) =>
  resultingProgress([
    ...[groups, roles, statuses].map(progressByBasicActions),
    progressByTeamActions(users.operations, users.forRoles),
  ]);

export const progressOfIntegrations = ({ api, crm }: IntegrationRights) =>
  resultingProgress([progressByBasicActions(crm), progressByApiActions(api)]);
