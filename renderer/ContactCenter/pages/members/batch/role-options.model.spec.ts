/*
 * Checks the order and the disabled state of the role options, and which members a role change
 * applies to.
 */
import type { Role } from '@data/roles/role.model';
import type { User } from '@data/users/user.model';
import { createRoleOptions, listGuidsWithoutRole } from './role-options.model';

const createRole = (id: string, isDefault: boolean, isCovered = true) =>
  ({ id, name: id, isDefault, isCovered }) as Role;
const roles = [
  createRole('Admin', true, false),
  createRole('Agent', true),
  createRole('Sales', false),
];
const createUser = (userGuid: string, role: string, isLegacy = false) =>
  ({ userGuid, role, is_legacy: isLegacy }) as User;

it('disables the role that all selected users have, and roles with more rights than the manager', () => {
  // Bob is a legacy user, so his 'Admin' is ignored and 'Agent' counts as the common role.
  const users = [createUser('ann', 'Agent'), createUser('bob', 'Admin', true)];
  const options = createRoleOptions(roles, users);
  expect(options.map((option) => (option.isDelimiter ? '-' : option.label))).toEqual([
    'Agent',
    '-',
    'Sales',
    '-',
    'Admin',
  ]);
  // Delimiters give false here too, so the second and fourth values say nothing about a role.
  expect(options.map((option) => !option.isDelimiter && option.disabled)).toEqual([
    true,
    false,
    false,
    false,
    true,
  ]);
  // Cem brings in a second current role, so no common role is left to disable.
  const mixed = createRoleOptions(roles, [...users, createUser('cem', 'Sales')]);
  expect(mixed[0]).toMatchObject({ label: 'Agent', disabled: false });
});

it('changes the role of legacy users, but not of users who already have it', () => {
  // Both have 'Agent', but Bob's role is outdated, so he still needs the change.
  const users = [createUser('ann', 'Agent'), createUser('bob', 'Agent', true)];
  expect(listGuidsWithoutRole(users, 'Agent')).toEqual(['bob']);
  expect(listGuidsWithoutRole(users, 'Sales')).toEqual(['ann', 'bob']);
});
