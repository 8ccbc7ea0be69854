import { deepEqual } from '@core/utils/object-utils.model';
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
  listRights,
  type MayGrant,
  membersArea,
  numbersArea,
  type OptionArea,
  readChoice,
} from './option-area.model';
import {
  resultingBasicAction,
  resultingInteractionsAction,
  resultingReportAction,
  resultingSupervisorAction,
} from './permission-actions.model';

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

/** The values in the editor's sections. Initially, they are the rights that were loaded. */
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

export function fillForm(role: Role): RoleEditorForm {
  const { users, roles, groups, statuses, lists, campaigns } = role;
  const selected = role.calls.numbers.filter(({ accessType }) => accessType === 'selected');
  return {
    name: role.name,
    calls: {
      scope: role.calls.scope,
      numbers: selected.map(({ number }) => number),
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

// The following functions return what the editor shows for a value. If two values look the same in
// the editor, the user hasn't changed anything, so the stored value is kept.
const toVisibleCalls = ({ scope, numbers }: CallsEditorValue) => ({
  scope,
  numbers: scope === 'specificNumbers' ? numbers.toSorted() : [],
});
const toVisibleReports = (rights: ReportsAccess[]) => [
  resultingReportAction(rights),
  rights.includes('export'),
];
const toVisibleOptions =
  <Value extends string>(area: OptionArea<Value>) =>
  (rights: Value[]) =>
    listRights(area, readChoice(area, rights));

/**
 * Returns the kinds of members that the role may manage, such as agents. The editor doesn't show
 * these kinds, so they change only if the role couldn't manage any members before.
 */
export function listManagedKinds(
  stored: UsersAccessValue,
  operations: readonly UserOperation[],
  mayGrant: MayGrant,
): UserRolesScope[] {
  const { forRoles } = stored;
  const couldOnlyLook = stored.operations.every((operation) => operation === 'view');
  const isNew = managesNobody(stored) || (forRoles.includes('all') && couldOnlyLook);
  if (!isNew || operations.every((operation) => stored.operations.includes(operation))) {
    return forRoles;
  }
  const needed = operations.flatMap((operation) => {
    const right = adminRights[operation];
    return right ? [right] : [];
  });
  return mayGrant(...needed) ? ['all'] : ['agent', 'manager', 'custom'];
}

const scopesWithoutNumbers: readonly CallsScope[] = ['none', 'personal', 'callingGroup', 'all'];

/**
 * Returns the stored role with the changes that the user has made since opening it. Leaves all
 * other rights alone, because a colleague may have changed them or this page may not know them.
 */
export function toRoleUpdate(
  stored: Role,
  opened: Role,
  form: RoleEditorForm,
  mayGrant: MayGrant,
): RoleUpdate {
  const [openedForm, storedForm] = [fillForm(opened), fillForm(stored)];
  const mergeValue = <Value>(
    select: (values: RoleEditorForm) => Value,
    toVisible: (value: Value) => unknown,
  ): Value => {
    const [openedValue, editedValue] = [select(openedForm), select(form)];
    return deepEqual(toVisible(openedValue), toVisible(editedValue))
      ? select(storedForm)
      : editedValue;
  };
  const basic = (select: (values: RoleEditorForm) => BasicAccess[]) =>
    mergeValue(select, resultingBasicAction);

  const { scope, numbers } = mergeValue(({ calls }) => calls, toVisibleCalls);
  const operations = mergeValue(({ team }) => team.users.operations, toVisibleOptions(membersArea));
  return {
    id: stored.id,
    name: mergeValue(({ name }) => name, String),
    calls: { scope, numbers: scopesWithoutNumbers.includes(scope) ? [] : numbers },
    interactions: mergeValue(({ recents }) => recents, resultingInteractionsAction),
    supervisorWorkplace: mergeValue(({ supervisor }) => supervisor, resultingSupervisorAction),
    reports: mergeValue(({ reports }) => reports, toVisibleReports),
    campaigns: basic(({ autodialer }) => autodialer.campaigns),
    media: mergeValue(
      ({ calls }) => calls.media,
      (media) => media.includes('viewAll'),
    ),
    lists: basic(({ autodialer }) => autodialer.lists),
    callflows: basic(({ callFlows }) => callFlows),
    businessNumbers: mergeValue(({ numbers }) => numbers, toVisibleOptions(numbersArea)),
    profile: basic(({ profile }) => profile),
    users: { forRoles: listManagedKinds(stored.users, operations, mayGrant), operations },
    groups: basic(({ team }) => team.groups),
    roles: basic(({ team }) => team.roles),
    statuses: basic(({ team }) => team.statuses),
    crmIntegrations: basic(({ integrations }) => integrations.crm),
    apiIntegration: mergeValue(({ integrations }) => integrations.api, toVisibleOptions(apiArea)),
    contacts: basic(({ contacts }) => contacts),
    account: mergeValue(({ account }) => account, toVisibleOptions(accountArea)),
  };
}

/** Returns whether saving would change the role. */
export const isRoleChanged = (role: Role, form: RoleEditorForm): boolean =>
  !deepEqual(
    toRoleUpdate(role, role, form, () => true),
    toRoleUpdate(role, role, fillForm(role), () => true),
  );

export type RoleFormError = 'required' | 'maxlength' | 'invalidNumbers';

export function findFormErrors({ name, calls }: RoleEditorForm): RoleFormError[] {
  const errors: RoleFormError[] = [];
  if (!name.trim()) errors.push('required');
  if (name.length > MAX_NAME_LENGTH) errors.push('maxlength');
  if (calls.scope === 'specificNumbers' && calls.numbers.length === 0) {
    errors.push('invalidNumbers');
  }
  return errors;
}
