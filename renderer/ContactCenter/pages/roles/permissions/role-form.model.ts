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

/** What the sections of the editor hold. Each starts with the rights exactly as they were read. */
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

// What the screen shows of each kind of rights. Two values that look alike are the same choice.
const showCalls = ({ scope, numbers }: CallsEditorValue) => ({
  scope,
  numbers: scope === 'specificNumbers' ? numbers.toSorted() : [],
});
const showReports = (rights: ReportsAccess[]) => [
  resultingReportAction(rights),
  rights.includes('export'),
];
const showOptions =
  <Value extends string>(area: OptionArea<Value>) =>
  (rights: Value[]) =>
    listRights(area, readChoice(area, rights));

/**
 * Returns the kinds of members that the operations are for. No screen shows them, and they stay as
 * they are, unless nothing could be done with members so far.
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
 * Returns the role that a save sends: what the user has changed since the role was opened, laid over
 * the role as it is stored now. All other rights go as they were read: a colleague may have changed
 * them, and they may hold values that this page does not know and can't show.
 */
export function toRoleUpdate(
  stored: Role,
  opened: Role,
  form: RoleEditorForm,
  mayGrant: MayGrant,
): RoleUpdate {
  const [read, current] = [fillForm(opened), fillForm(stored)];
  const choose = <Value>(
    select: (values: RoleEditorForm) => Value,
    show: (value: Value) => unknown,
  ): Value => {
    const [before, after] = [select(read), select(form)];
    return deepEqual(show(before), show(after)) ? select(current) : after;
  };
  const basic = (select: (values: RoleEditorForm) => BasicAccess[]) =>
    choose(select, resultingBasicAction);

  const { scope, numbers } = choose(({ calls }) => calls, showCalls);
  const operations = choose(({ team }) => team.users.operations, showOptions(membersArea));
  return {
    id: stored.id,
    name: choose(({ name }) => name, String),
    calls: { scope, numbers: scopesWithoutNumbers.includes(scope) ? [] : numbers },
    interactions: choose(({ recents }) => recents, resultingInteractionsAction),
    supervisorWorkplace: choose(({ supervisor }) => supervisor, resultingSupervisorAction),
    reports: choose(({ reports }) => reports, showReports),
    campaigns: basic(({ autodialer }) => autodialer.campaigns),
    media: choose(
      ({ calls }) => calls.media,
      (media) => media.includes('viewAll'),
    ),
    lists: basic(({ autodialer }) => autodialer.lists),
    callflows: basic(({ callFlows }) => callFlows),
    businessNumbers: choose(({ numbers }) => numbers, showOptions(numbersArea)),
    profile: basic(({ profile }) => profile),
    users: { forRoles: listManagedKinds(stored.users, operations, mayGrant), operations },
    groups: basic(({ team }) => team.groups),
    roles: basic(({ team }) => team.roles),
    statuses: basic(({ team }) => team.statuses),
    crmIntegrations: basic(({ integrations }) => integrations.crm),
    apiIntegration: choose(({ integrations }) => integrations.api, showOptions(apiArea)),
    contacts: basic(({ contacts }) => contacts),
    account: choose(({ account }) => account, showOptions(accountArea)),
  };
}

/** Whether a save would change the role. */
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
