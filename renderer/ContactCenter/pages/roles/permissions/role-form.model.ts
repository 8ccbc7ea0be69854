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
} from '@data/roles/role.model';
import {
  accountArea,
  apiArea,
  listRights,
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
const showCalls = ({ scope, numbers, media }: CallsEditorValue) => ({
  scope,
  numbers: scope === 'specificNumbers' ? numbers.toSorted() : [],
  hasMedia: media.includes('viewAll'),
});
const showReports = (rights: ReportsAccess[]) => [
  resultingReportAction(rights),
  rights.includes('export'),
];
const showOptions =
  <Value extends string>(area: OptionArea<Value>) =>
  (rights: Value[]) =>
    listRights(area, readChoice(area, rights));
const showMembers = ({ operations }: UsersAccessValue) => showOptions(membersArea)(operations);

const scopesWithoutNumbers: readonly CallsScope[] = ['none', 'personal', 'callingGroup', 'all'];

/**
 * Returns what a save sends. Rights that the user did not change, or changed back, go as they were
 * read: they may hold values that this page does not know and can't show.
 */
export function toRoleUpdate(role: Role, form: RoleEditorForm): RoleUpdate {
  const read = fillForm(role);
  const choose = <Value>(
    select: (values: RoleEditorForm) => Value,
    show: (value: Value) => unknown,
  ): Value => {
    const [before, after] = [select(read), select(form)];
    return deepEqual(show(before), show(after)) ? before : after;
  };
  const basic = (select: (values: RoleEditorForm) => BasicAccess[]) =>
    choose(select, resultingBasicAction);

  const { scope, numbers, media } = choose(({ calls }) => calls, showCalls);
  return {
    id: role.id,
    name: form.name,
    calls: { scope, numbers: scopesWithoutNumbers.includes(scope) ? [] : numbers },
    interactions: choose(({ recents }) => recents, resultingInteractionsAction),
    supervisorWorkplace: choose(({ supervisor }) => supervisor, resultingSupervisorAction),
    reports: choose(({ reports }) => reports, showReports),
    campaigns: basic(({ autodialer }) => autodialer.campaigns),
    media,
    lists: basic(({ autodialer }) => autodialer.lists),
    callflows: basic(({ callFlows }) => callFlows),
    businessNumbers: choose(({ numbers }) => numbers, showOptions(numbersArea)),
    profile: basic(({ profile }) => profile),
    users: choose(({ team }) => team.users, showMembers),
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
  !deepEqual(toRoleUpdate(role, form), toRoleUpdate(role, fillForm(role)));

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
