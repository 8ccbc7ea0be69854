import type { Role } from '@data/roles/role.model';
import type { User } from '@data/users/user.model';
import { createRoleOptions, listMovable } from './role-options.model';

const createRole = (id: string, isDefault: boolean, isCovered = true) =>
  ({ id, name: id, isDefault, isCovered }) as Role;
const roles = [
  createRole('Admin', true, false),
  createRole('Agent', true),
  createRole('Sales', false),
];
const createUser = (userGuid: string, role: string, isLegacy = false) =>
  ({ userGuid, role, is_legacy: isLegacy }) as User;

it('locks a role that all have, and those above the own', () => {
  const users = [createUser('ann', 'Agent'), createUser('bob', 'Admin', true)];
  const options = createRoleOptions(roles, users);
  expect(options.map((option) => (option.isDelimiter ? '-' : option.label))).toEqual([
    'Agent',
    '-',
    'Sales',
    '-',
    'Admin',
  ]);
  expect(options.map((option) => !option.isDelimiter && option.disabled)).toEqual([
    true,
    false,
    false,
    false,
    true,
  ]);
  const mixed = createRoleOptions(roles, [...users, createUser('cem', 'Sales')]);
  expect(mixed[0]).toMatchObject({ label: 'Agent', disabled: false });
});

it('gives the role to legacy users, and to nobody who has it', () => {
  const users = [createUser('ann', 'Agent'), createUser('bob', 'Agent', true)];
  expect(listMovable(users, 'Agent')).toEqual(['bob']);
  expect(listMovable(users, 'Sales')).toEqual(['ann', 'bob']);
});
