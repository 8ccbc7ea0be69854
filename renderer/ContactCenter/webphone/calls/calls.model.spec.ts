/*
 * Checks the functions behind call handling: links, messages, notifications, history entries, the
 * choice of ringtone or call, and the streams that compare successive call lists. Most tests are
 * tables whose rows override only the fields that matter and rely on the defaults of `createCall`
 * for the rest. Several tests share the fixtures between them and compare with `toBe`, so the
 * functions have to return the very object they were given.
 */
import type { User } from '@data/users/user.model';
import { Subject } from 'rxjs';
import { createCall, createParty } from './testing/create-call';
import { createWrapUpEndMessage } from './call-command.model';
import { mapInteractionByCall } from './call-interaction.model';
import { createIncomingNotification } from './call-notification.model';
import { createCallParty } from './call-party.model';
import { createCallRequest } from './call-request.model';
import {
  canBeHeld,
  chooseRing,
  findCallToLeave,
  findNextActiveCall,
  isEchoOrTestCall,
} from './call-rules.model';
import { changedCalls, endedConsultations, newCalls } from './call-stream.model';
import { buildSipLink } from './sip-link.model';
import type { CallCampaign, WebphoneCall } from './webphone-call.model';

const line = { webRtcProxy: 'sip.test:8443', telephonyId: 'cf-1' };
const now = new Date('2026-03-02T10:01:05Z');
const campaign = { id: 'spring', status: 'accepted', dispositionId: null } as CallCampaign;

// A number is dialled through the proxy host. A `uri` keeps its own host unless `softphone` is
// true, which turns `anywhere` into `softphone`. In the fourth row, nothing after the phone number
// reaches the link, not even the line break. Without a usable number or address, the link is
// empty.
it.each([
  [{ number: '000', softphone: false }, 'sip:000@sip.test:8443;bvtid=cf-1'],
  [{ uri: 'sip:echo@widget', softphone: false }, 'sip:echo@widget;address=rtmfp;bvtid=cf-1'],
  [{ uri: 'sip:200@anywhere', softphone: true }, 'sip:200@softphone;address=rtmfp'],
  [
    { number: '+1 (512) 555-0100@evil\r\nX: y', softphone: false },
    'sip:+15125550100@sip.test:8443;bvtid=cf-1',
  ],
  [{ number: 'nobody', softphone: true }, ''],
  [{ softphone: true }, ''],
])('dials %j as %s', (request, link) =>
  expect(buildSipLink({ ...request, ...line }).link).toBe(link),
);

const colleague = { userGuid: 'mary', extension: '100' } as User;
// The rule drops one leading 1 and then accepts only zeros, except `000`: `100` becomes `00` and
// is a test line, but `1000` becomes `000`, the supervision number. The `echo` row matches by name
// before the digits matter. With a colleague as the party, `100` is an internal call and is
// rejected before its digits are read.
it.each([
  ['echo', {}, true],
  ['10', {}, true],
  ['100', {}, true],
  ['100', { user: colleague }, false],
  ['1000', {}, false],
  ['+15125550100', {}, false],
])('a call to %s %j is a test call: %s', (number, party, expected) => {
  const call = createCall({ startedParty: createParty(number, party) });
  expect(isEchoOrTestCall(call)).toBe(expected);
});

// The messages are compared as text, so the order of the keys matters too. `Final` follows the
// result code assigned to the outcome: true for `Final`, false for `Retry`, and absent when no
// outcome was chosen.
it.each([
  [
    'booked',
    '{"Type":"WrapUpEnd","RequestGuid":"guid","AgentDisposition":"booked","WrapUpTimeSec":9,"Final":true}',
  ],
  [
    'later',
    '{"Type":"WrapUpEnd","RequestGuid":"guid","AgentDisposition":"later","WrapUpTimeSec":9,"Final":false}',
  ],
  [
    null,
    '{"Type":"WrapUpEnd","RequestGuid":"guid","AgentDisposition":"00000000-0000-0000-0000-000000000000","WrapUpTimeSec":9}',
  ],
])('reports the outcome %s of a campaign call', (disposition, text) => {
  const dispositionAssignments = {
    booked: { resultCode: 'Final' },
    later: { resultCode: 'Retry' },
  } as const;
  // The extra half second leaves room for a slow run: the expected 9 whole seconds hold until
  // another 500 ms have passed.
  const idleDate = new Date(Date.now() - 9500);
  const record = { dialerSettings: { dispositionAssignments } };
  const message = createWrapUpEndMessage('guid', idleDate, disposition, record);
  expect(JSON.stringify(message)).toBe(text);
  const plain = createWrapUpEndMessage('guid', idleDate, null, { dialerSettings: {} });
  expect(JSON.stringify(plain)).toBe('{"Type":"WrapUpEnd","RequestGuid":"guid","WrapUpTimeSec":9}');
});

it.each<[string, Partial<WebphoneCall>, object]>([
  ['a ringing call', { direction: 'Incoming' }, { lastCallRealtimeStatus: 'Ringing' }],
  ['a held call', { connectedDate: now, isHold: true }, { lastCallRealtimeStatus: 'Hold' }],
  ['a missed call', { direction: 'Incoming', idleDate: now }, { lastCallState: 'Missed' }],
  ['an answered call', { connectedDate: now, idleDate: now }, { lastCallState: 'Connected' }],
  [
    'a campaign call',
    { direction: 'Outcamp', campaign, idleDate: now },
    { lastCallState: 'Unanswered', campaign: { id: 'spring', note: 'kept' } },
  ],
])('shows %s in the list of interactions', (_, fields, expected) => {
  // The interaction already belongs to another campaign, so the last row proves a merge: the id
  // changes from `winter` to `spring`, and the note stays.
  const interaction = { id: 'client', campaign: { id: 'winter', note: 'kept' } };
  expect(mapInteractionByCall(interaction, createCall(fields))).toMatchObject(expected);
});

it('names a party after the newest CRM contact, and marks only the verified number as validated', () => {
  const contact = (fullname: string, integrationEnabledDate: string) => ({
    crm: 'Zoho',
    fullname,
    integrationEnabledDate,
  });
  const contacts = [contact('Old Name', '2020-01-01'), contact('New Name', '2025-01-01')];
  const started = { number: '+15125550100', validated: true };
  // No interactions and no user are passed, so the display name can come only from the contacts.
  const resolve = (party: string) => createCallParty({ party, contacts }, started, [], undefined);
  expect(resolve('+1 512-555-0100')).toMatchObject({
    number: '+15125550100',
    displayName: 'New Name',
    validated: true,
  });
  expect(resolve('visitor')).toMatchObject({ number: 'visitor', validated: false });
});

it('names the origin of a call in its notification', () => {
  const party = createParty('+15125550101');
  const { target } = createCall();
  expect(createIncomingNotification({ type: 'other', target }, party, 'Sales')).toMatchObject({
    title: 'Call from +1 512 555 0101',
    body: 'to the number +15125550100 Sales',
  });
  const visitor = createParty('+15125550101', { displayName: 'Ann' });
  expect(createIncomingNotification({ type: 'cbk', target }, visitor).body).toBe('from widget Ann');
});

it('lists the caller first in the history entry, and creates no entry for a consultation', () => {
  const startedParty = createParty('100', { user: colleague });
  const fields = { startedParty, parties: [startedParty], connectedDate: now, idleDate: now };
  const me = { userGuid: 'me', extension: '101', phones: [] as string[] } as User;
  const context = {
    currentUser: me,
    businessNumber: { number: '+15125550100' },
    businessNumbersCount: 3,
    findUser: () => ({ ...colleague, phones: [] }),
  } as unknown as Parameters<typeof createCallRequest>[1];
  const request = createCallRequest(createCall({ ...fields, direction: 'Incoming' }), context);
  expect(request).toMatchObject({
    origin: 'internal',
    duration: '00:01:05',
    state: 'connected',
    businessNumbersCount: 3,
  });
  expect(request?.users?.map(({ id }) => id)).toEqual(['mary', 'me']);
  expect(
    createCallRequest(createCall({ ...fields, parentReferenceId: 'main' }), context),
  ).toBeNull();
});

it('emits the calls that have changed, and each new call', () => {
  const calls = new Subject<readonly WebphoneCall[]>();
  const changed: string[][] = [];
  const added: string[] = [];
  calls.pipe(changedCalls()).subscribe((list) => changed.push(list.map(({ callid }) => callid)));
  calls.pipe(newCalls()).subscribe(({ callid }) => added.push(callid));
  const [a, b] = ['a', 'b'].map((callid) => createCall({ callid })) as [WebphoneCall, WebphoneCall];
  calls.next([a]);
  calls.next([a, b]);
  // Muting isn't one of the compared fields, but holding is, so only `b` counts as changed.
  calls.next([
    { ...a, isMuted: true },
    { ...b, isHold: true },
  ]);
  calls.next([]);
  // Each list is compared only with the one before it, so `b` is new again after the empty list.
  calls.next([b]);
  calls.next([a, b]);
  expect(changed).toEqual([['a'], ['b'], ['b'], [], ['b'], ['a']]);
  // The `a` of the first list is missing, because `newCalls` emits nothing until it has two lists
  // to compare, whereas `changedCalls` starts from an empty list.
  expect(added).toEqual(['b', 'b', 'a']);
});

it('reports a removed consultation as ended, unless it has replaced its main call', () => {
  const calls = new Subject<readonly WebphoneCall[]>();
  const ended: unknown[] = [];
  calls
    .pipe(endedConsultations())
    .subscribe(({ callid, idleDate }) => ended.push([callid, idleDate instanceof Date]));
  const main = createCall({ callid: 'main', ringDate: new Date() });
  // `endedConsultations` keeps the ring dates in a `Set`, which compares `Date` objects by
  // identity. Calls created in the same millisecond therefore still differ, as each has its own
  // object.
  const consult = (callid: string) =>
    createCall({ callid, ringDate: new Date(), parentReferenceId: 'main' });
  const [bob, cid] = [consult('bob'), consult('cid')];
  calls.next([main, bob]);
  calls.next([main]);
  calls.next([main, cid]);
  // The spread keeps the `ringDate` object of `cid`, so the consultation counts as still present
  // under the id of its main call. Without a parent it is no longer a consultation, so the empty
  // list that follows reports nothing.
  calls.next([{ ...cid, callid: 'main', parentReferenceId: null }]);
  calls.next([]);
  expect(ended).toEqual([['bob', true]]);
});

const ringing = createCall({ callid: 'ringing', direction: 'Incoming' });
const alsoRinging = createCall({ callid: 'also-ringing', direction: 'Incoming' });
const talking = createCall({ callid: 'talking', connectedDate: now });
const held = createCall({ callid: 'held', connectedDate: now, isHold: true });
const dialled = createCall({ callid: 'dialled' });
const ended = createCall({ callid: 'ended', connectedDate: now, idleDate: now });

// Calls that ring or have ended are dropped before the previously active id is compared, so
// `also-ringing` and `ended` give undefined although their ids match. `talking` wins over `held`
// because a call in progress is looked for first.
it.each([
  [
    'the call in which the agent talks, even if another call was active last',
    [held, talking],
    'held',
    talking,
  ],
  ['a call that the agent is dialling', [dialled], undefined, dialled],
  ['the previously active call if all calls are on hold', [held], 'held', held],
  ['no call that is only ringing', [alsoRinging], 'also-ringing', undefined],
  ['no call that has ended', [ended], 'ended', undefined],
])('to answer another call, the agent has to hold or end %s', (_, others, previousId, expected) =>
  expect(findCallToLeave([...others, ringing], 'ringing', previousId)).toBe(expected),
);

const heldLater = { ...held, callid: 'held later', lastActiveDate: now };
// Ended calls are left out first, then a call in progress wins, then the latest `lastActiveDate`.
// With only `[ended]`, nothing remains, so the first call of the full list is returned.
it.each([
  ['the call in which the agent talks', [held, heldLater, talking, ringing], talking],
  ['the call that the agent is dialling', [held, dialled], dialled],
  ['the held call that was active last', [ended, held, heldLater, ringing], heldLater],
  ['a call that has not ended', [ended, ringing], ringing],
  ['an ended call that still needs an outcome', [ended], ended],
  ['nothing', [], undefined],
])('shows %s after the active call is removed', (_, calls, expected) =>
  expect(findNextActiveCall(calls)).toBe(expected),
);

it('can only hold answered calls, and no supervisions', () => {
  const supervision = { command: 'Spy', parties: {}, interceptorParty: null } as const;
  const calls = [talking, dialled, createCall({ connectedDate: now, supervision })];
  expect(calls.map(canBeHeld)).toEqual([true, false, false]);
});

describe('the softphone', () => {
  const caller = createCall({ direction: 'Incoming' });
  const talk = createCall({ connectedDate: now });
  // Hides the outer `ended`: this caller gave up before being answered, whereas the outer call was
  // connected.
  const ended = createCall({ ...caller, idleDate: now });
  const dialed = (mode: CallCampaign['mode'], fields: Partial<WebphoneCall> = {}) =>
    createCall({ direction: 'Outcamp', campaign: { ...campaign, mode }, ...fields });
  const preview = dialed('Preview');
  const seenPreview = dialed('Preview', { hasRung: true });
  // An unanswered incoming call would ring, so only the command `Spy` keeps this one silent.
  const supervision = createCall({
    ...caller,
    supervision: { ...caller.supervision, command: 'Spy' },
  });

  // The latest call that still needs a ring decides, but `call waiting` depends on the length of
  // the whole list, ended calls included. For `[caller, seenPreview]`, the preview is skipped
  // because it has rung, `caller` is chosen, and two calls give `call waiting`.
  it.each([
    ['is silent without a call', [], 'none'],
    ['rings for a caller', [caller], 'own'],
    ['stops when the only caller is answered or gives up', [talk, ended], 'none'],
    ['plays the call-waiting ring during another call', [talk, caller], 'call waiting'],
    [
      'plays the call-waiting ring while an ended call still needs an outcome',
      [ended, caller],
      'call waiting',
    ],
    ['rings for a progressive campaign call as for any caller', [dialed('Progressive')], 'own'],
    [
      'plays the campaign ring for a preview, even while another call rings',
      [caller, preview],
      'campaign',
    ],
    [
      'returns to the ring of the other call after the campaign ring',
      [caller, seenPreview],
      'call waiting',
    ],
    ['lets a new caller interrupt the ring of a preview', [preview, caller], 'call waiting'],
    ['rings only once for a preview', [seenPreview], 'none'],
    ['does not ring for a supervision', [supervision], 'none'],
  ] as const)('%s', (_, calls, expected) => expect(chooseRing(calls)).toBe(expected));
});
