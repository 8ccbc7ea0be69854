/*
 * Checks which call must give way when another one is answered, and which calls may be put on hold
 * instead of ended. The cases differ only in whether a call is connected, on hold, ended or
 * incoming.
 */
import { createCall } from '../../calls/testing/create-call';
import { findCallToLeave, mayHold } from './waiting-call.model';

const connectedDate = new Date('2026-03-02T10:00:05Z');
const ringing = createCall({ callid: 'ringing', direction: 'Incoming' });
const alsoRinging = createCall({ callid: 'also-ringing', direction: 'Incoming' });
const talking = createCall({ callid: 'talking', connectedDate });
const held = createCall({ callid: 'held', connectedDate, isHold: true });
const dialled = createCall({ callid: 'dialled' });
const ended = createCall({ callid: 'ended', connectedDate, idleDate: connectedDate });

// The ringing call is appended to each list, so every case also proves that it is never chosen
// itself. In the first case `held` is the previous call, yet `talking` wins because it is not on
// hold.
it.each([
  [
    'the call that the agent talks in, whatever was active last',
    [held, talking],
    'held',
    'talking',
  ],
  ['a call that is still being dialled', [dialled], undefined, 'dialled'],
  ['the one before when all are on hold', [held], 'held', 'held'],
  ['nobody who only rings here', [alsoRinging], 'also-ringing', undefined],
  ['nobody when the call before has ended', [ended], 'ended', undefined],
])('the agent leaves %s', (_, others, previousId, expected) =>
  expect(findCallToLeave([...others, ringing], 'ringing', previousId)?.callid).toBe(expected),
);

it('ends what the platform would not hold', () => {
  const supervision = { command: 'Spy', parties: {}, interceptorParty: null } as const;
  // The third call is connected like `talking`, so only its supervision makes the result false.
  const calls = [talking, dialled, createCall({ connectedDate, supervision })];
  expect(calls.map(mayHold)).toEqual([true, false, false]);
});
