/*
 * Converts a role into the values of the editor's sections and converts the edited values back
 * into an update. Saving is a three-way merge: the role before editing, the edited form and the
 * currently stored role are all brought into form shape, and each value is taken from the form
 * only if its visible part has changed. Otherwise the stored value is sent, including rights that
 * the editor can't show. The same merge, run with and without the edits, tells whether there is
 * anything to save. Validation is separate, and the merge doesn't call it.
 */
import { deepEqual } from '@core/utils/object-utils.model';
import { isDefined } from '@core/utils/value-utils.model';
import type {
  AccountAccess,
  ApiIntegrationAccess,
  BasicAccess,
  BusinessNumbersAccess,
  CallsScope,
  InteractionsAccess,
  MediaAccess,
  ReportsAccess,
  Role,
  RoleUpdate,
  SupervisorAccess,
  UserOperation,
  UserRolesScope,
} from '@data/roles/role.model';
import { managesNobody } from '@data/roles/role-utils.model';
import {
  accountArea,
  adminRights,
  apiArea,
  toSavedValues,
  type MayGrant,
  membersArea,
  numbersArea,
  type OptionArea,
  toChoice,
} from './option-area.model';
import {
  resultingBasicAction,
  resultingInteractionsAction,
  resultingReportAction,
  resultingSupervisorAction,
} from './permission-actions.model';

/**
 * The limit is inclusive: a name of 30 characters is accepted and one of 31 is refused.
 */
export const MAX_NAME_LENGTH = 30;

export type CallsEditorValue = { scope: CallsScope; numbers: string[]; media: MediaAccess[] };
export type UsersAccessValue = Role['users'];
export type TeamEditorValue = {
  users: UsersAccessValue;
  roles: BasicAccess[];
  groups: BasicAccess[];
  statuses: BasicAccess[];
};
export type AutodialerEditorValue = { lists: BasicAccess[]; campaigns: BasicAccess[] };
export type IntegrationsEditorValue = { api: ApiIntegrationAccess[]; crm: BasicAccess[] };

/** The values in the sections of the role editor. Initially, they are the role's current rights. */
export type RoleEditorForm = {
  name: string;
  calls: CallsEditorValue;
  recents: InteractionsAccess[];
  callFlows: BasicAccess[];
  reports: ReportsAccess[];
  profile: BasicAccess[];
  team: TeamEditorValue;
  supervisor: SupervisorAccess[];
  autodialer: AutodialerEditorValue;
  numbers: BusinessNumbersAccess[];
  integrations: IntegrationsEditorValue;
  contacts: BasicAccess[];
  account: AccountAccess[];
};

export function createRoleForm(role: Role): RoleEditorForm {
  const { users, roles, groups, statuses, lists, campaigns } = role;
  // Archived numbers don't enter the form, so an update never contains them, even if the user
  // hasn't edited the calls section.
  const selectedNumbers = role.calls.numbers.filter(({ accessType }) => accessType === 'selected');
  return {
    name: role.name,
    calls: {
      scope: role.calls.scope,
      numbers: selectedNumbers.map(({ number }) => number),
      media: role.media,
    },
    recents: role.interactions,
    callFlows: role.callflows,
    reports: role.reports,
    profile: role.profile,
    team: { users, roles, groups, statuses },
    supervisor: role.supervisorWorkplace,
    autodialer: { lists, campaigns },
    numbers: role.businessNumbers,
    integrations: { api: role.apiIntegration, crm: role.crmIntegrations },
    contacts: role.contacts,
    account: role.account,
  };
}

// These functions return the part of a value that the editor shows. If the user hasn't changed that
// part, saving keeps the whole stored value.
const toVisibleCalls = ({ scope, numbers }: CallsEditorValue) => ({
  scope,
  numbers: scope === 'specificNumbers' ? numbers.toSorted() : [],
});
const toVisibleReports = (rights: ReportsAccess[]) => [
  resultingReportAction(rights),
  rights.includes('export'),
];
/**
 * Converting saved values to a choice and back brings them into one normal form. Two lists that
 * give the same choice therefore compare as equal, whatever their order or additional rights.
 */
const toVisibleOptions =
  <Value extends string>(area: OptionArea<Value>) =>
  (savedValues: Value[]) =>
    toSavedValues(area, toChoice(area, savedValues));

/**
 * Returns the kinds of members that the role may manage, such as agents. The user can't edit this
 * list. It only changes when the role gets its first right to manage members.
 */
export function listManagedKinds(
  storedAccess: UsersAccessValue,
  newOperations: readonly UserOperation[],
  mayGrant: MayGrant,
): UserRolesScope[] {
  const { forRoles: storedKinds, operations: storedOperations } = storedAccess;
  // `every` is also true for an empty list, so a role with the scope "all" and no operations
  // counts as unable to manage members.
  const couldOnlyViewMembers =
    storedKinds.includes('all') && storedOperations.every((operation) => operation === 'view');
  const couldManageMembers = !managesNobody(storedAccess) && !couldOnlyViewMembers;
  // Only additions count. Removing an operation leaves the stored kinds as they are.
  const hasAddedOperation = newOperations.some(
    (operation) => !storedOperations.includes(operation),
  );
  const getsFirstManagingRight = !couldManageMembers && hasAddedOperation;
  if (!getsFirstManagingRight) return storedKinds;
  // Operations without an entry in `adminRights` are dropped here, so they add nothing to what the
  // signed-in user must be allowed to grant.
  const requiredRights = newOperations.map((operation) => adminRights[operation]).filter(isDefined);
  const mayIncludeAdmins = mayGrant(...requiredRights);
  return mayIncludeAdmins ? ['all'] : ['agent', 'manager', 'custom'];
}

/**
 * For these scopes the update contains an empty list of numbers, even if the form still holds
 * numbers chosen under "specificNumbers".
 */
const scopesWithoutNumbers: readonly CallsScope[] = ['none', 'personal', 'callingGroup', 'all'];

/**
 * Applies the user's changes to the stored role. Sections that the user hasn't edited keep their
 * stored values, because a colleague may have changed them.
 */
export function toRoleUpdate(
  storedRole: Role,
  roleBeforeEdit: Role,
  editedForm: RoleEditorForm,
  mayGrant: MayGrant,
): RoleUpdate {
  const storedForm = createRoleForm(storedRole);
  const formBeforeEdit = createRoleForm(roleBeforeEdit);
  // Compares the visible parts but returns a whole value. For example, if a list was "view, edit,
  // audit" before editing and is still that in the form, the stored list is returned, whatever a
  // colleague has made of it. If the form now has just "view", that list replaces the stored one
  // completely, and "audit" is lost with it.
  const mergeValue = <Value>(
    selectValue: (form: RoleEditorForm) => Value,
    toVisible: (value: Value) => unknown,
  ): Value => {
    const [valueBeforeEdit, editedValue] = [selectValue(formBeforeEdit), selectValue(editedForm)];
    const isEdited = !deepEqual(toVisible(valueBeforeEdit), toVisible(editedValue));
    return isEdited ? editedValue : selectValue(storedForm);
  };
  const mergeBasicAccess = (selectValue: (form: RoleEditorForm) => BasicAccess[]) =>
    mergeValue(selectValue, resultingBasicAction);

  // Scope and numbers are merged as one value, so that a scope from one person is never combined
  // with numbers from another. The `media` in the same form section is ignored here and merged by
  // itself below, so editing the numbers doesn't overwrite a colleague's change to it.
  const { scope, numbers } = mergeValue(({ calls }) => calls, toVisibleCalls);
  // Merged before the update is built because the kinds of members depend on the result. If the
  // user hasn't edited the operations, these are the stored ones, so nothing counts as added and
  // the stored kinds remain.
  const operations = mergeValue(({ team }) => team.users.operations, toVisibleOptions(membersArea));
  return {
    id: storedRole.id,
    name: mergeValue(({ name }) => name, String),
    calls: { scope, numbers: scopesWithoutNumbers.includes(scope) ? [] : numbers },
    interactions: mergeValue(({ recents }) => recents, resultingInteractionsAction),
    supervisorWorkplace: mergeValue(({ supervisor }) => supervisor, resultingSupervisorAction),
    reports: mergeValue(({ reports }) => reports, toVisibleReports),
    campaigns: mergeBasicAccess(({ autodialer }) => autodialer.campaigns),
    media: mergeValue(
      ({ calls }) => calls.media,
      (media) => media.includes('viewAll'),
    ),
    lists: mergeBasicAccess(({ autodialer }) => autodialer.lists),
    callflows: mergeBasicAccess(({ callFlows }) => callFlows),
    businessNumbers: mergeValue(({ numbers }) => numbers, toVisibleOptions(numbersArea)),
    profile: mergeBasicAccess(({ profile }) => profile),
    users: { forRoles: listManagedKinds(storedRole.users, operations, mayGrant), operations },
    groups: mergeBasicAccess(({ team }) => team.groups),
    roles: mergeBasicAccess(({ team }) => team.roles),
    statuses: mergeBasicAccess(({ team }) => team.statuses),
    crmIntegrations: mergeBasicAccess(({ integrations }) => integrations.crm),
    apiIntegration: mergeValue(({ integrations }) => integrations.api, toVisibleOptions(apiArea)),
    contacts: mergeBasicAccess(({ contacts }) => contacts),
    account: mergeValue(({ account }) => account, toVisibleOptions(accountArea)),
  };
}

/** Returns whether saving would change the role. */
export const isRoleChanged = (role: Role, form: RoleEditorForm): boolean =>
  !deepEqual(
    toRoleUpdate(role, role, form, () => true),
    toRoleUpdate(role, role, createRoleForm(role), () => true),
  );

export type RoleFormError = 'required' | 'maxlength' | 'invalidNumbers';

/**
 * Returns all errors that apply, in a fixed order, or an empty list for a valid form. The length
 * check counts surrounding spaces, although the check for an empty name trims them. An empty list
 * of numbers is an error only for the scope "specificNumbers".
 */
export function findFormErrors({ name, calls }: RoleEditorForm): RoleFormError[] {
  const errors: RoleFormError[] = [];
  if (!name.trim()) errors.push('required');
  if (name.length > MAX_NAME_LENGTH) errors.push('maxlength');
  if (calls.scope === 'specificNumbers' && calls.numbers.length === 0) {
    errors.push('invalidNumbers');
  }
  return errors;
}
