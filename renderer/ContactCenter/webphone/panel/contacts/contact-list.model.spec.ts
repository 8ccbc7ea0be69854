/*
 * Checks the pure functions behind the contact list with small hand-made clients and one
 * conference. Search results from findClients, or groups from groupMembers, go through toEntries
 * where the order of rows and dividers matters, so the tests cover the flat list that the screen
 * draws.
 */
import type { Interaction } from '@data/interactions/interaction.model';
import type { User } from '@data/users/user.model';
import { createCall, createParty } from '../../calls/testing/create-call';
import { findClients, getEntryKey, groupMembers, toEntries } from './contact-list.model';

const client = (id: string, phones: string[], fields?: Partial<Interaction>): Interaction => ({
  id,
  channels: phones.map((phone) => ({ phone })),
  ...fields,
});
/**
 * The last three must never be found: isAutomatic and isInternal rows are skipped although their
 * number matches, and a channel with only an email has no phone to compare.
 */
const clients = [
  client('ann', ['+15125550001', '+15125558002']),
  client('bob', ['5125550001']),
  client('cleo', ['+15125550001']),
  client('unsaved', ['+15125550001'], { isAutomatic: true }),
  client('colleague', ['+15125550001'], { isInternal: true }),
  { id: 'mail', channels: [{ email: 'mail@example.com' }] },
];

// For '+15125550001', bob's stored '5125550001' doesn't contain the text, so he is found only by
// the second lookup, which runs for complete numbers.
it.each([
  ['the matching number of a client, even if it is not their first', '8002', ['ann +15125558002']],
  [
    'clients who share a number, even if one is stored without its country prefix',
    '+15125550001',
    ['ann +15125550001', 'bob 5125550001', 'cleo +15125550001'],
  ],
  ['nobody for a number that is incomplete', '99+1', []],
])('finds %s', (_, text, expected) => {
  const rows = findClients(clients, text).map((row) =>
    row.type === 'contact' ? `${row.interactionId} ${row.number}` : row.guid,
  );
  expect(rows).toEqual(expected);
});

it('gives clients who share a number different keys', () => {
  const entries = toEntries([{ numbers: findClients(clients, '0001') }]);
  expect(new Set(entries.map(getEntryKey)).size).toBe(3);
});

it('groups the people on a conference into clients, colleagues and supervisors', () => {
  const user = (userGuid: string) => ({ userGuid }) as User;
  const supervisor = { role: 'BargeIn', user: user('sue') } as const;
  const call = createCall({
    parties: [
      createParty('+15125550001', { displayName: 'Ann' }),
      createParty('101', { user: user('carl') }),
      createParty('102', supervisor),
      createParty('+15125550002'),
    ],
    supervision: { command: null, parties: { BargeIn: [supervisor] }, interceptorParty: null },
  });
  // Supervisor sue comes from supervision.parties, because groupMembers skips parties with a role.
  // Nobody coaches, so that group is dropped along with its divider.
  const listed = toEntries(groupMembers(call, 'me')).map((entry) => {
    if (entry.type === 'divider') return `- ${entry.title ?? ''}`;
    return entry.type === 'user' ? entry.guid : entry.number;
  });
  expect(listed).toEqual([
    '+15125550001',
    '+15125550002',
    '- ',
    'carl',
    'me',
    '- Barge mode',
    'sue',
  ]);
});
