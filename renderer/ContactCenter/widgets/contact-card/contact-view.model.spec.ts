/*
 * Checks the number validation and the choice of the displayed e-mail address against one shared
 * list, which holds a phone channel and two e-mail channels.
 */
import { findNumberError, toContactView } from './contact-view.model';

const channels = [
  { channelId: 'a', phone: '+15125550101' },
  { channelId: 'b', email: 'first@mail.example' },
  { channelId: 'c', email: 'second@mail.example' },
];

// `1 512 555 0101` matches the stored `+15125550101` despite the missing plus. It is a duplicate
// for channel `d`, but not for `a`, because the edited channel is skipped.
it.each([
  ['+1 (512) 555-0102', undefined, null],
  ['512 555 0102', undefined, 'Number must contain 11 to 15 digits'],
  ['1 512 555 0101', undefined, 'Number is already added'],
  ['1 512 555 0101', 'd', 'Number already exists'],
  ['1 512 555 0101', 'a', null],
])('checks the number %s for channel %s: %s', (phone, channelId, expected) => {
  expect(findNumberError(phone, channels, channelId)).toBe(expected);
});

it("uses a client's first e-mail address, or a colleague's own", () => {
  const client = toContactView({ id: '1', channels });
  expect([client.email, client.emailChannelId]).toEqual(['first@mail.example', 'b']);
  const colleague = toContactView({ id: '2', userGuid: 'ann', email: 'ann@own.example', channels });
  expect([colleague.email, colleague.emailChannelId]).toEqual(['ann@own.example', undefined]);
});
