import type { UserDetailsAnswer } from '@data/user-details/user-details.model';
import type { User } from '@data/users/user.model';
import { fromUserProfile } from '../profile-form/member-profile-mapper.model';
import { layChangesOver, type MemberFormValue } from './member-changes.model';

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
const opened: MemberFormValue = {
  profile: fromUserProfile(profile),
  address: { non_us_country: false, emergency_address: address },
  access_settings: { all: false, calls: ['1', '2'], messages: [] },
  role: 'TenantAgent',
};
const grant = (...numbers: string[]) =>
  numbers.map((number) => ({ number, access_type: 'selected' as const }));
/** After a colleague's work, while the form was open. */
const stored: UserDetailsAnswer = {
  profile: {
    ...profile,
    last_name: 'Bosch',
    phones: ['+17375550002', '+17375550003'],
    role: 'TenantAdmin',
    non_us_country: true,
  },
  access_settings: { all: false, calls: grant('2', '3'), messages: grant('3') },
  emergency_address: null,
};
const kept = {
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

const edit = (changes: Partial<MemberFormValue['profile']>): Partial<MemberFormValue> => ({
  profile: { ...opened.profile, ...changes },
});

it.each<[string, Partial<MemberFormValue>, { profile?: object; [section: string]: unknown }]>([
  ['nothing that the user left alone', edit({ phones: ['+17375550001', '', ''] }), {}],
  ['one name', edit({ firstName: 'Anna' }), { profile: { first_name: 'Anna' } }],
  [
    'all forwarding numbers, if one was changed',
    edit({ phones: ['+17375550001', '', '1 737 555 0009'] }),
    { profile: { phones: ['+17375550001', null, '17375550009'] } },
  ],
  [
    'a forwarding number that was cleared',
    edit({ phones: ['', '', ''] }),
    { profile: { phones: [null, null, null] } },
  ],
  ['another role', { role: 'sales' }, { profile: { role: 'sales' } }],
  [
    'another address, with its country',
    { address: { non_us_country: false, emergency_address: { ...address, house_number: '14' } } },
    {
      profile: { non_us_country: false },
      emergency_address: { ...address, house_number: '14', address_line_2: '' },
    },
  ],
  [
    'the business numbers that were ticked and unticked, beside those of a colleague',
    { access_settings: { all: false, calls: ['1', '4'], messages: ['1'] } },
    { access_settings: { all: false, calls: ['3', '4'], messages: ['3', '1'] } },
  ],
  [
    'all business numbers',
    { access_settings: { all: true, calls: ['1', '2'], messages: [] } },
    { access_settings: { all: true, calls: ['1', '2'], messages: [] } },
  ],
])('sends %s', (_, changes, { profile: fields, ...sections }) =>
  expect(layChangesOver(stored, opened, { ...opened, ...changes })).toEqual({
    ...kept,
    ...sections,
    profile: { ...kept.profile, ...fields },
  }),
);

it('takes no number away that a colleague has given with all others', () => {
  const access_settings = { all: true, calls: [], messages: [] };
  const tick = { all: false, calls: ['1', '2', '4'], messages: [] };
  const send = (edited: typeof tick) =>
    layChangesOver({ ...stored, access_settings }, opened, { ...opened, access_settings: edited })
      .access_settings;
  expect(send(tick)).toBeNull();
  expect(send({ ...tick, calls: ['1'] })).toEqual({ ...tick, calls: ['1'] });
});
