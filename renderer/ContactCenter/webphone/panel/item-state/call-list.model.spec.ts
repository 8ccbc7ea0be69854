import { createCall } from '../../calls/testing/create-call';
import { compareCallsActiveLast, maySwitchTo, placeIdleCard } from './call-list.model';

const connectedDate = new Date('2026-03-02T10:00:05Z');
const talking = { connectedDate, canSwitch: true, isCallControlEnabled: true };
const [a, b, c] = ['a', 'b', 'c'].map((callid) => createCall({ callid, ...talking }));

it('puts the active call last and leaves the others in order', () => {
  const sorted = [a!, b!, c!].toSorted((left, right) => compareCallsActiveLast('a', left, right));
  expect(sorted.map(({ callid }) => callid)).toEqual(['b', 'c', 'a']);
});

it.each([
  ['the call right behind the active one', [a!, b!], 'a', true],
  ['not the active call itself', [a!, b!], 'b', false],
  ['not a third call', [a!, b!, c!], 'a', false],
  ['not while the active call rings', [a!, { ...b!, connectedDate: null }], 'a', false],
  [
    'a client on hold behind a call that waits for its outcome',
    [a!, { ...b!, idleDate: connectedDate, isCallControlEnabled: false }],
    'a',
    true,
  ],
  ['not a call that waits for its outcome', [{ ...a!, idleDate: connectedDate }, b!], 'a', false],
  ['not while one of them is being put on hold', [{ ...a!, canSwitch: false }, b!], 'a', false],
])('switches to %s', (_, calls, callid, expected) =>
  expect(maySwitchTo(calls, callid)).toBe(expected),
);

const incoming = createCall({ direction: 'Incoming' });
const answered = createCall({ direction: 'Incoming', connectedDate });
const typing = { isLarge: true, phoneNumber: '512' };
const open = { isLarge: true, phoneNumber: '' };
const folded = { isLarge: false, phoneNumber: '' };

it.each([
  ['stands alone without a call', [], folded, 'shown'],
  ['stays open while somebody rings', [incoming], open, 'shown'],
  ['makes room for a call when it is folded', [incoming], folded, 'gone'],
  ['keeps a half-typed number through the call that came in', [answered], typing, 'hidden'],
  ['forgets the number that was dialled', [createCall()], typing, 'gone'],
  ['does not stand behind several calls', [answered, incoming], open, 'gone'],
] as const)('the idle card %s', (_, calls, card, expected) =>
  expect(placeIdleCard(calls, card)).toBe(expected),
);
