/*
 * Checks how edits made in the role form are merged into a stored role. One sample role and the
 * form built from it serve all the tests, which spread their changes into copies instead of
 * altering the shared objects. The role carries rights the page can't show, so a test can tell a
 * section that kept its stored value from one that was overwritten. Most cases go through `send`,
 * and the rest call the rule for managed members or the form validation directly.
 */
import { defaultRestrictive } from '@data/roles/role-utils.model';
import type { Role } from '@data/roles/role.model';
import {
  createRoleForm,
  findFormErrors,
  isRoleChanged,
  listManagedKinds,
  toRoleUpdate,
  type UsersAccessValue,
} from './role-form.model';

/** Adds a right that this version of the page doesn't know about. */
const withUnknownRight = (...rights: string[]) => [...rights, 'audit'] as never[];
/**
 * Nearly every list ends with "audit", which must survive saving unless its section is edited. The
 * numbers are unsorted and one of them is archived, so that the tests also cover order and
 * filtering.
 */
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
  media: withUnknownRight('none'),
  interactions: withUnknownRight('viewPersonal'),
  supervisorWorkplace: withUnknownRight('full'),
  reports: withUnknownRight('export', 'viewBasic'),
  campaigns: withUnknownRight('view', 'edit'),
  lists: withUnknownRight(),
  callflows: withUnknownRight('view'),
  businessNumbers: withUnknownRight('view', 'delete', 'add'),
  profile: withUnknownRight('edit'),
  users: { forRoles: withUnknownRight('agent'), operations: withUnknownRight('delete', 'view') },
  groups: withUnknownRight('view'),
  roles: withUnknownRight('none'),
  statuses: [],
  apiIntegration: withUnknownRight('editWebhooks'),
  crmIntegrations: withUnknownRight('view'),
  contacts: withUnknownRight('edit'),
  account: withUnknownRight('refill'),
};
/**
 * The update that an untouched form gives: "+15550100003" is absent because the form takes only
 * numbers of the type "selected", and the other two keep their stored order.
 */
const asRead: Partial<Record<keyof Role, unknown>> = {
  ...role,
  calls: { scope: 'specificNumbers', numbers: ['+15550100002', '+15550100001'] },
};
// An update has no such fields, so they must not be expected in the result.
delete asRead.isCovered;
delete asRead.isDefault;
const form = createRoleForm(role);
/**
 * The second argument is the role as it was when editing began. It stays `role` even if a test
 * passes a different stored role.
 */
const send = (edited: typeof form, stored = role) => toRoleUpdate(stored, role, edited, () => true);

it('sends all rights unchanged when only the name has changed', () => {
  expect(send({ ...form, name: 'Day shift' })).toEqual({
    ...asRead,
    name: 'Day shift',
  });
});

// The expected object holds just the fields that differ from `asRead`. An edited list is replaced
// as a whole and loses "audit", while its neighbour in the same section keeps it: `campaigns`
// becomes "view" alone, but `lists` isn't touched.
it.each<[string, Partial<typeof form>, object]>([
  [
    'a changed right to campaigns, but the same right to lists',
    { autodialer: { ...form.autodialer, campaigns: ['view'] } },
    { campaigns: ['view'] },
  ],
  [
    'changed operations on members, but the same kinds of members',
    { team: { ...form.team, users: { ...form.team.users, operations: ['edit'] } } },
    { users: { forRoles: role.users.forRoles, operations: ['edit'] } },
  ],
  [
    'changed rights to reports',
    { reports: ['viewAll', 'export'] },
    { reports: ['viewAll', 'export'] },
  ],
  ['the loss of access to the account', { account: [] }, { account: [] }],
  [
    'a changed scope, without the numbers of the old one',
    { calls: { ...form.calls, scope: 'callingGroup', media: ['viewAll'] } },
    { calls: { scope: 'callingGroup', numbers: [] }, media: ['viewAll'] },
  ],
])('sends %s', (_, changes, expected) => {
  const changed = { ...form, ...changes };
  expect(send(changed)).toEqual({ ...asRead, ...expected });
  expect(isRoleChanged(role, changed)).toBe(true);
});

it('keeps the changes of a colleague who has saved the role in the meantime', () => {
  // These fields are the same in the form as before editing, so the colleague's values must win.
  // The user's own edits, to the numbers and call flows, are sent along with them.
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
/** Allows everything except deleting administrators. */
const mayNotDeleteAdmins = (...rights: (readonly [string, string])[]) =>
  rights.every(([action]) => action !== 'delete');

// Each row gives the stored access, the new operations, the granting rule and the expected kinds.
// In the third row, "all" with only "view" doesn't count as managing, so adding "delete" is a
// first managing right. The rule refuses it for administrators, which leaves
// "agent,manager,custom".
it.each<[string, UsersAccessValue, UsersAccessValue['operations'], typeof mayManageAdmins, string]>(
  [
    ['all members', { forRoles: [], operations: [] }, ['edit', 'delete'], mayManageAdmins, 'all'],
    [
      'all but administrators, whom the user may not delete',
      { forRoles: ['none'], operations: [] },
      ['edit', 'delete'],
      mayNotDeleteAdmins,
      'agent,manager,custom',
    ],
    [
      'all but administrators, if a copied role could only view members',
      { forRoles: ['all'], operations: ['view'] },
      ['delete'],
      mayNotDeleteAdmins,
      'agent,manager,custom',
    ],
    [
      'the same members as before',
      { forRoles: ['all'], operations: ['edit'] },
      ['edit', 'delete'],
      mayNotDeleteAdmins,
      'all',
    ],
    [
      'the same members as before, if no operation was added',
      { forRoles: ['all'], operations: ['view'] },
      ['view'],
      mayNotDeleteAdmins,
      'all',
    ],
  ],
)('allows operations on %s', (_, stored, operations, mayGrant, kinds) =>
  expect(listManagedKinds(stored, operations, mayGrant).join()).toBe(kinds),
);

it('doesn’t count a change that the user has undone', () => {
  // The values differ from the stored ones but look the same in the editor: the numbers are in
  // another order, "viewPersonal" replaces "none" without adding "viewAll", and the unknown rights
  // are gone.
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

// A single space has a length of 1 but is empty once trimmed, and 31 characters are one more than
// the limit. The last row relies on the sample role's scope being "specificNumbers".
it.each<[string, Partial<typeof form>, string[]]>([
  ['nothing in a valid form', {}, []],
  ['an empty name', { name: ' ' }, ['required']],
  ['a name that is too long', { name: 'x'.repeat(31) }, ['maxlength']],
  ['no number', { calls: { ...form.calls, numbers: [] } }, ['invalidNumbers']],
])('refuses %s', (_, changes, errors) => {
  expect(findFormErrors({ ...form, ...changes })).toEqual(errors);
});
