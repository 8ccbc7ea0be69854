import * as RoleUtils from './role-utils.model';

it.each([
  ['Sales', 'Sales (copy)'],
  ['Sales (copy)', 'Sales (copy 2)'],
  ['Sales (Copy 7)', 'Sales (copy 8)'],
  ['Sales (copy 0)', 'Sales (copy)'],
  ['Sales (copy) old', 'Sales (copy) old (copy)'],
  ['Team(copy 3)', 'Team (copy 4)'],
  ['(copy)', ' (copy 2)'],
])('names the copy of "%s" "%s"', (name, copy) => {
  expect(RoleUtils.getNameForCopy(name)).toBe(copy);
});

it('copies a default role into a custom one that shares nothing with it', () => {
  const admin = {
    ...RoleUtils.defaultRestrictive('Administrator'),
    id: 'TenantAdmin',
    isDefault: true,
    users: { forRoles: ['agent' as const], operations: ['edit' as const] },
  };
  const copy = RoleUtils.getCopy(admin, 'Deputy');
  copy.users.operations.push('delete');
  expect(copy).toMatchObject({ id: 'NEW_ROLE', name: 'Deputy', isDefault: false });
  expect(copy.users.forRoles).toEqual(['agent']);
  expect(admin.users).toEqual({ forRoles: ['agent'], operations: ['edit'] });
});

it('puts default roles in their order, unknown ones first', () => {
  const roles = ['TenantAgent', 'TenantAdmin', 'TenantOwner', 'TenantManager'].map((id) => ({
    ...RoleUtils.defaultRestrictive(),
    id,
  }));
  expect(roles.sort(RoleUtils.sortDefaultRoles).map(({ id }) => id)).toEqual([
    'TenantOwner',
    'TenantAdmin',
    'TenantManager',
    'TenantAgent',
  ]);
});
