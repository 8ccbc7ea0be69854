import { createInvitedAccess } from './invited-access.model';

const everything = { all: true, calls: [], messages: [] };
const some = { all: false, calls: ['1', '2'], messages: ['2'] };

it.each([
  ['all of the inviter to a new member', everything, null, everything],
  ['no more than the inviter has, also from somebody with all', some, everything, some],
  ['those of the copied member', everything, some, some],
  [
    'what the inviter and the copied member have in common',
    some,
    { all: false, calls: ['2', '3'], messages: ['1'] },
    { all: false, calls: ['2'], messages: [] },
  ],
])('gives %s', (_, own, source, expected) =>
  expect(createInvitedAccess(own, source)).toEqual(expected),
);
