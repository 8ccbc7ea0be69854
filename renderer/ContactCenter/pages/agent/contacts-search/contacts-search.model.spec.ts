/*
 * Checks the matching rules of the search: who is found as a client, which addresses are returned
 * and when text counts as a complete phone number. Variants of the sample client are made as
 * copies, so the shared object and the search texts cached for it stay valid.
 */
import type { Interaction } from '@data/interactions/interaction.model';
import { findAddresses, matchesClientSearch, toFullNumber } from './contacts-search.model';

/**
 * Has four numbers, one more than findAddresses returns, so that hasMorePhones can become true.
 */
const ann: Interaction = {
  id: '1',
  first_name: 'Ann',
  last_name: 'Lee',
  channels: [
    ...['+13125550001', '+13125550002', '+13125550003', '+13125550004'].map((phone) => ({ phone })),
    { email: 'Ann.Lee@mail.example' },
  ],
};

it.each([
  ['ANN L', true],
  [' mail.ex ', true],
  ['(312) 555', true],
  ['+1 312 555 0004', true],
  ['555 ann', false], // Text with letters isn't a phone number
  ['5550001 ', true],
  ['zoe', false],
])('finds a client by "%s": %s', (search, isFound) => {
  expect(matchesClientSearch(search)(ann)).toBe(isFound);
});

it('leaves out colleagues, deleted clients and automatic contacts', () => {
  const matches = matchesClientSearch('ann');
  expect(matches({ ...ann, userGuid: 'colleague' })).toBe(false);
  expect(matches({ ...ann, is_deleted: true })).toBe(false);
  expect(matches({ ...ann, isAutomatic: true })).toBe(false);
  expect(matchesClientSearch('ann', { withAutomatic: true })({ ...ann, isAutomatic: true })).toBe(
    true,
  );
});

it('returns the addresses that match, but at most three phone numbers', () => {
  const phones = ['+13125550001', '+13125550002', '+13125550003'];
  expect(findAddresses(ann, '312 555')).toEqual({ phones, hasMorePhones: true, emails: [] });
  expect(findAddresses(ann, 'lee').emails).toEqual(['Ann.Lee@mail.example']);
});

// A complete number has 10 to 15 digits, so "312555000" with its nine digits gives null.
it.each([
  ['+1 (312) 555-0001', '13125550001'],
  ['3125550001', '3125550001'],
  ['312555000', null],
  ['call 3125550001', null],
])('reads "%s" as the phone number %s', (search, number) =>
  expect(toFullNumber(search)).toBe(number),
);
