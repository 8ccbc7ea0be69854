/*
 * Checks the pure functions that order the cards, decide whether the card behind may come to the
 * front and decide what becomes of the idle card. The calls are passed in as plain arguments, so
 * no Angular setup is needed. The lists for `maySwitchTo` are written with the active call last,
 * because that function reads the active call and the one behind it by their position from the
 * end.
 */
import { createCall } from '../../calls/testing/create-call';
import { compareCallsActiveLast, maySwitchTo, getIdleCardVisibility } from './call-list.model';

const connectedDate = new Date('2026-03-02T10:00:05Z');
/**
 * The fields that let a call pass the checks for switching. A case below overrides one or two of
 * them, so that a single rule decides its result.
 */
const talking = { connectedDate, canSwitch: true, isCallControlEnabled: true };
const [a, b, c] = ['a', 'b', 'c'].map((callid) => createCall({ callid, ...talking }));

it('puts the active call last and leaves the others in order', () => {
  // The comparator gives 0 for `b` and `c`, so only the stable sort keeps them in this order.
  const sorted = [a!, b!, c!].toSorted((left, right) => compareCallsActiveLast('a', left, right));
  expect(sorted.map(({ callid }) => callid)).toEqual(['b', 'c', 'a']);
});

// In [a, b, c], c is active and only b is directly behind it, so asking for a gives false. Once
// the active call has ended, only `maySwitch` of the call behind counts, which is why b can lack
// call control there.
it.each([
  ['switches to the call right behind the active one', [a!, b!], 'a', true],
  ['does not switch to the active call itself', [a!, b!], 'b', false],
  ['does not switch to a third call', [a!, b!, c!], 'a', false],
  [
    'does not switch while the active call is ringing',
    [a!, { ...b!, connectedDate: null }],
    'a',
    false,
  ],
  [
    'switches to a held call behind an ended one that needs an outcome',
    [a!, { ...b!, idleDate: connectedDate, isCallControlEnabled: false }],
    'a',
    true,
  ],
  [
    'does not switch to an ended call that needs an outcome',
    [{ ...a!, idleDate: connectedDate }, b!],
    'a',
    false,
  ],
  [
    'does not switch while a call is being put on hold',
    [{ ...a!, canSwitch: false }, b!],
    'a',
    false,
  ],
])('%s', (_, calls, callid, expected) => expect(maySwitchTo(calls, callid)).toBe(expected));

const incoming = createCall({ direction: 'Incoming' });
const answered = createCall({ direction: 'Incoming', connectedDate });
const typing = { isLarge: true, phoneNumber: '512' };
const open = { isLarge: true, phoneNumber: '' };
const collapsed = { isLarge: false, phoneNumber: '' };

// A consultation as the first call does not count as dialling the typed number, so '512' survives
// as 'hidden'. An ordinary outgoing call gives 'gone'.
it.each([
  ['is visible without a call', [], collapsed, 'shown'],
  ['stays open while a call rings', [incoming], open, 'shown'],
  ['is removed for a call if it is collapsed', [incoming], collapsed, 'gone'],
  [
    'is hidden during an incoming call, and keeps a half-typed number',
    [answered],
    typing,
    'hidden',
  ],
  [
    'keeps a half-typed number when the user returns from a consultation',
    [createCall({ detailsType: 'consult' }), answered],
    typing,
    'hidden',
  ],
  [
    'is removed for an outgoing call, with the number that was dialled',
    [createCall()],
    typing,
    'gone',
  ],
  ['is removed if there are several calls', [answered, incoming], open, 'gone'],
] as const)('the idle card %s', (_, calls, card, expected) =>
  expect(getIdleCardVisibility(calls, card)).toBe(expected),
);
