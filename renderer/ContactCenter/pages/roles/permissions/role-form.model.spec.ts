import { defaultRestrictive } from '@data/roles/role-utils.model';
import type { Role } from '@data/roles/role.model';
import {
  fillForm,
  findFormErrors,
  isRoleChanged,
  listManagedKinds,
  toRoleUpdate,
  type UsersAccessValue,
} from './role-form.model';

/** Holds in each area a right that only a later version of the page will know. */
const unknown = (...rights: string[]) => [...rights, 'audit'] as never[];
const role: Role = {
  ...defaultRestrictive('Night shift'),
  id: '7',
  calls: {
    scope: 'specificNumbers',
    numbers: [
      { number: '+15550100002', accessType: 'selected' },
      { number: '+15550100003', accessType: 'archive' },
      { number: '+15550100001', accessType: 'selected' },
    ],
  },
  media: unknown('none'),
  interactions: unknown('viewPersonal'),
  supervisorWorkplace: unknown('full'),
  reports: unknown('export', 'viewBasic'),
  campaigns: unknown('view', 'edit'),
  lists: unknown(),
  callflows: unknown('view'),
  businessNumbers: unknown('view', 'delete', 'add'),
  profile: unknown('edit'),
  users: { forRoles: unknown('agent'), operations: unknown('delete', 'view') },
  groups: unknown('view'),
  roles: unknown('none'),
  statuses: [],
  apiIntegration: unknown('editWebhooks'),
  crmIntegrations: unknown('view'),
  contacts: unknown('edit'),
  account: unknown('refill'),
};
const asRead: Partial<Record<keyof Role, unknown>> = {
  ...role,
  calls: { scope: 'specificNumbers', numbers: ['+15550100002', '+15550100001'] },
};
delete asRead.isCovered;
delete asRead.isDefault;
const form = fillForm(role);
const send = (edited: typeof form, stored = role) => toRoleUpdate(stored, role, edited, () => true);

it('sends all rights back as they were read when only the name has changed', () => {
  expect(send({ ...form, name: 'Day shift' })).toEqual({
    ...asRead,
    name: 'Day shift',
  });
});

it.each<[string, Partial<typeof form>, object]>([
  [
    'the right to campaigns, but not that to lists',
    { autodialer: { ...form.autodialer, campaigns: ['view'] } },
    { campaigns: ['view'] },
  ],
  [
    'the operations on members, but not whom the role manages',
    { team: { ...form.team, users: { ...form.team.users, operations: ['edit'] } } },
    { users: { forRoles: role.users.forRoles, operations: ['edit'] } },
  ],
  ['what a report may', { reports: ['viewAll', 'export'] }, { reports: ['viewAll', 'export'] }],
  ['that there is no access to the account any more', { account: [] }, { account: [] }],
  [
    'all of the scope, without numbers of another one',
    { calls: { ...form.calls, scope: 'callingGroup', media: ['viewAll'] } },
    { calls: { scope: 'callingGroup', numbers: [] }, media: ['viewAll'] },
  ],
])('sends %s', (_, changes, expected) => {
  const changed = { ...form, ...changes };
  expect(send(changed)).toEqual({ ...asRead, ...expected });
  expect(isRoleChanged(role, changed)).toBe(true);
});

it('leaves the work of a colleague who has changed the role meanwhile', () => {
  const byColleague = { name: 'Late shift', media: [], campaigns: [], reports: ['none' as const] };
  const calls = { ...form.calls, numbers: ['+15550100002'] };
  expect(send({ ...form, calls, callFlows: ['edit'] }, { ...role, ...byColleague })).toEqual({
    ...asRead,
    ...byColleague,
    calls: { scope: 'specificNumbers', numbers: ['+15550100002'] },
    callflows: ['edit'],
  });
});

const mayManageAdmins = () => true;
/** Holds everything about administrators but their deletion. */
const mayNotDeleteAdmins = (...rights: (readonly [string, string])[]) =>
  rights.every(([action]) => action !== 'delete');

it.each<[string, UsersAccessValue, UsersAccessValue['operations'], typeof mayManageAdmins, string]>(
  [
    ['everybody', { forRoles: [], operations: [] }, ['edit', 'delete'], mayManageAdmins, 'all'],
    [
      'all but administrators, whom the user may not delete',
      { forRoles: ['none'], operations: [] },
      ['edit', 'delete'],
      mayNotDeleteAdmins,
      'agent,manager,custom',
    ],
    [
      'the same where a copy could only look',
      { forRoles: ['all'], operations: ['view'] },
      ['delete'],
      mayNotDeleteAdmins,
      'agent,manager,custom',
    ],
    [
      'those of before',
      { forRoles: ['all'], operations: ['edit'] },
      ['edit', 'delete'],
      mayNotDeleteAdmins,
      'all',
    ],
    [
      'those of before, if nothing was chosen',
      { forRoles: ['all'], operations: ['view'] },
      ['view'],
      mayNotDeleteAdmins,
      'all',
    ],
  ],
)('gives operations on %s', (_, stored, operations, mayGrant, kinds) =>
  expect(listManagedKinds(stored, operations, mayGrant).join()).toBe(kinds),
);

it('takes a change that was undone for none', () => {
  const undone: typeof form = {
    ...form,
    calls: { ...form.calls, numbers: ['+15550100001', '+15550100002'], media: ['viewPersonal'] },
    numbers: ['add', 'delete'],
    profile: ['edit'],
    integrations: { ...form.integrations, api: ['editWebhooks'] },
  };
  expect(send(undone)).toEqual(asRead);
  expect(isRoleChanged(role, undone)).toBe(false);
});

it.each<[string, Partial<typeof form>, string[]]>([
  ['', {}, []],
  ['an empty name', { name: ' ' }, ['required']],
  ['a name that is too long', { name: 'x'.repeat(31) }, ['maxlength']],
  ['no number', { calls: { ...form.calls, numbers: [] } }, ['invalidNumbers']],
])('refuses %s', (_, changes, errors) => {
  expect(findFormErrors({ ...form, ...changes })).toEqual(errors);
});
