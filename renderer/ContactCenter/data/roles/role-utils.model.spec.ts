/*
 * Pins down how roles are copied, named and sorted. The cases cover the edges: existing copy
 * suffixes in various spellings, changes to a copy's nested lists, and a default role that the
 * sort order doesn't know.
 */
import * as RoleUtils from './role-utils.model';

it.each([
  ['Sales', 'Sales (copy)'],
  ['Sales (copy)', 'Sales (copy 2)'],
  ['Sales (Copy 7)', 'Sales (copy 8)'],
  ['Sales (copy 0)', 'Sales (copy)'],
  ['Sales (copy) old', 'Sales (copy) old (copy)'],
  ['Team(copy 3)', 'Team (copy 4)'],
  ['(copy)', ' (copy 2)'],
])('a copy of "%s" is called "%s"', (name, copy) => {
  // "Sales (Copy 7)" loses its suffix regardless of case and gets 7 + 1. A suffix in the middle of
  // a name doesn't count.
  expect(RoleUtils.getNameForCopy(name)).toBe(copy);
});

it('a copy of a default role is a custom role, and changing it does not change the original', () => {
  const admin = {
    ...RoleUtils.defaultRestrictive('Administrator'),
    id: 'TenantAdmin',
    isDefault: true,
    users: { forRoles: ['agent' as const], operations: ['edit' as const] },
  };
  const copy = RoleUtils.getCopy(admin, 'Deputy');
  // Changes a nested list on purpose: a shallow copy would share it with the original and fail
  // below.
  copy.users.operations.push('delete');
  expect(copy).toMatchObject({ id: 'NEW_ROLE', name: 'Deputy', isDefault: false });
  expect(copy.users.forRoles).toEqual(['agent']);
  expect(admin.users).toEqual({ forRoles: ['agent'], operations: ['edit'] });
});

it('sorts the default roles, with unknown ones first', () => {
  const roles = ['TenantAgent', 'TenantAdmin', 'TenantOwner', 'TenantManager'].map((id) => ({
    ...RoleUtils.defaultRestrictive(),
    id,
  }));
  // TenantOwner has the index -1, which puts it before TenantAdmin with 0.
  expect(roles.sort(RoleUtils.sortDefaultRoles).map(({ id }) => id)).toEqual([
    'TenantOwner',
    'TenantAdmin',
    'TenantManager',
    'TenantAgent',
  ]);
});
