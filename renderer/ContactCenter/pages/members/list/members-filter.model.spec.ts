/*
 * Checks the role and text filters and the "Select all" logic against three members. Each of them
 * differs in what the tests need: Ann is the signed-in user with an extension, Bob is a legacy
 * member with a phone number, and Cem is an admin.
 */
import type { User } from '@data/users/user.model';
import { filterMembers, selectUpToLimit, summarizeSelection } from './members-filter.model';

const createUser = (userGuid: string, fields: Partial<User> = {}): User =>
  ({
    userGuid,
    first_name: userGuid,
    last_name: 'Lindt',
    email: `${userGuid}@mail.example`,
    phones: [],
    role: 'TenantAgent',
    ...fields,
  }) as unknown as User;

const users = [
  createUser('Ann', { extension: '101', is_me: true }),
  createUser('Bob', { phones: ['+17375550001'], is_legacy: true }),
  createUser('Cem', { role: 'TenantAdmin' }),
];
const listNames = (members: readonly User[]) => members.map(({ first_name: name }) => name).join();

// The spaces in '10 1' and '737 555' show that numbers are found however the digits are grouped.
// The last case shows that both filters must match.
it.each([
  ['', null, 'Ann,Bob,Cem'],
  ['LINDT', null, 'Ann,Bob,Cem'],
  ['10 1', null, 'Ann'],
  ['737 555', null, 'Bob'],
  ['cem@', null, 'Cem'],
  ['', ['TenantAgent'], 'Ann'], // Legacy members don't count as agents
  ['', ['LEGACY_FAKE_ID', 'TenantAdmin'], 'Bob,Cem'],
  ['bob', ['TenantAgent'], ''],
])('searches "%s" in the roles %j and finds: %s', (substr, roles, expected) =>
  expect(listNames(filterMembers(users, { roles, substr }))).toBe(expected),
);

it('selects members up to the limit, and shows whether all, some or none are selected', () => {
  const isSelectable = ({ is_me: isMe }: User) => !isMe;
  expect([...selectUpToLimit(users, 1, isSelectable)]).toEqual(['Bob']);
  expect(summarizeSelection(users, new Set())).toMatchObject({ checked: false });
  expect(summarizeSelection(users, new Set(['Bob']))).toMatchObject({ indeterminate: true });
  // The limit of 9 exceeds the two selectable members, so the result is Bob and Cem. That still
  // counts as everyone, because Ann is left out of the summary.
  const allGuids = selectUpToLimit(users, 9, isSelectable);
  expect(summarizeSelection(users, allGuids)).toEqual({ checked: true, indeterminate: false });
  expect(summarizeSelection([], allGuids)).toEqual({ checked: false, indeterminate: true });
});
