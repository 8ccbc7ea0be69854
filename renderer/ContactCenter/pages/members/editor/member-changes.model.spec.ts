/*
 * Checks that saving a member sends the user's own edits on top of what is stored now, not on top
 * of what the form was opened with. The fixtures describe three moments: the form when it was
 * opened, the member after a colleague's changes, and the update expected if the user edits
 * nothing. Each table row changes one part of the form and lists only how the result differs from
 * that update.
 */
import type { UserDetailsAnswer } from '@data/user-details/user-details.model';
import type { User } from '@data/users/user.model';
import { fromUserProfile } from '../profile-form/member-profile-mapper.model';
import { applyMemberChanges, type MemberFormValue } from './member-changes.model';

const profile = {
  first_name: 'Ann',
  last_name: 'Lindt',
  email: 'ann@mail.example',
  login: 'ann',
  extension: '101',
  phones: ['+17375550001'],
  timezone_id: 'America/Chicago',
  role: 'TenantAgent',
  non_us_country: false,
} as User;
const address = {
  house_number: '12',
  street_name: 'Pecan Street',
  city: 'Austin',
  state_code: 'TX',
  zip: '78701',
  country: 'US',
};
/**
 * The starting point for detecting edits. The business numbers '1' and '2' differ from the stored
 * '2' and '3' on purpose, so that the tests can tell the user's changes from the colleague's.
 */
const initialForm: MemberFormValue = {
  profile: fromUserProfile(profile),
  address: { non_us_country: false, emergency_address: address },
  access_settings: { all: false, calls: ['1', '2'], messages: [] },
  role: 'TenantAgent',
};
const createAccess = (...numbers: string[]) =>
  numbers.map((number) => ({ number, access_type: 'selected' as const }));
/** The stored member after a colleague saved changes while the form was open. */
const storedMember: UserDetailsAnswer = {
  profile: {
    ...profile,
    last_name: 'Bosch',
    phones: ['+17375550002', '+17375550003'],
    role: 'TenantAdmin',
    non_us_country: true,
  },
  access_settings: { all: false, calls: createAccess('2', '3'), messages: createAccess('3') },
  emergency_address: null,
};
/**
 * The colleague's last name, phones and country flag are sent back as stored, with the phones
 * filled up to three positions. Null for the role, the address and the access settings means that
 * the stored value is kept.
 */
const unchangedUpdate = {
  profile: {
    first_name: 'Ann',
    last_name: 'Bosch',
    email: 'ann@mail.example',
    extension: '101',
    phones: ['+17375550002', '+17375550003', null],
    timezone_id: 'America/Chicago',
    role: null,
    non_us_country: true,
  },
  emergency_address: null,
  access_settings: null,
};

const editProfile = (changes: Partial<MemberFormValue['profile']>): Partial<MemberFormValue> => ({
  profile: { ...initialForm.profile, ...changes },
});

// Expected profile fields are merged into the unchanged profile, while other sections replace
// theirs completely. In the row with a colleague's numbers, the user removed '2' and added '4'.
// Applied to the stored calls '2' and '3', this gives '3' and '4'. For messages, '1' is appended
// to the stored '3'.
it.each<[string, Partial<MemberFormValue>, { profile?: object; [section: string]: unknown }]>([
  ['the stored values of unchanged fields', editProfile({ phones: ['+17375550001', '', ''] }), {}],
  [
    'only the digits of a changed extension',
    editProfile({ extension: '1 02' }),
    { profile: { extension: '102' } },
  ],
  ['a changed name', editProfile({ firstName: 'Anna' }), { profile: { first_name: 'Anna' } }],
  [
    'all forwarding numbers if one of them has changed',
    editProfile({ phones: ['+17375550001', '', '1 737 555 0009'] }),
    { profile: { phones: ['+17375550001', null, '17375550009'] } },
  ],
  [
    'null for a cleared forwarding number',
    editProfile({ phones: ['', '', ''] }),
    { profile: { phones: [null, null, null] } },
  ],
  ['a changed role', { role: 'sales' }, { profile: { role: 'sales' } }],
  [
    'a changed address with its country',
    { address: { non_us_country: false, emergency_address: { ...address, house_number: '14' } } },
    {
      profile: { non_us_country: false },
      emergency_address: { ...address, house_number: '14', address_line_2: '' },
    },
  ],
  [
    'the changed business numbers together with those that a colleague has changed',
    { access_settings: { all: false, calls: ['1', '4'], messages: ['1'] } },
    { access_settings: { all: false, calls: ['3', '4'], messages: ['3', '1'] } },
  ],
  [
    'the choice of all business numbers',
    { access_settings: { all: true, calls: ['1', '2'], messages: [] } },
    { access_settings: { all: true, calls: ['1', '2'], messages: [] } },
  ],
])('sends %s', (_, changes, { profile: fields, ...sections }) =>
  expect(applyMemberChanges(storedMember, initialForm, { ...initialForm, ...changes })).toEqual({
    ...unchangedUpdate,
    ...sections,
    profile: { ...unchangedUpdate.profile, ...fields },
  }),
);

// Here the stored member has access to all numbers, although the form was opened with '1' and '2'
// selected.
it('keeps all numbers that a colleague has assigned, unless the user has removed one', () => {
  const access_settings = { all: true, calls: [], messages: [] };
  const tick = { all: false, calls: ['1', '2', '4'], messages: [] };
  const send = (editedNumbers: typeof tick) =>
    applyMemberChanges({ ...storedMember, access_settings }, initialForm, {
      ...initialForm,
      access_settings: editedNumbers,
    }).access_settings;
  // Adding '4' changes nothing for a member who already has all numbers, so null is sent.
  expect(send(tick)).toBeNull();
  // Removing '2' can't be expressed while all numbers are assigned, so the user's own selection
  // replaces the colleague's choice.
  expect(send({ ...tick, calls: ['1'] })).toEqual({ ...tick, calls: ['1'] });
});
