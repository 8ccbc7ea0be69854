import type { Interaction } from '@data/interactions/interaction.model';
import { NEW_CONTACT_ID, NEW_MESSAGE_ID } from '@data/interactions/placeholder-interaction.model';
import type { User } from '@data/users/user.model';
import { findSuccessor } from '@webphone/calls/call-rules.model';
import { createCall, createParty } from '@webphone/calls/testing/create-call';
import type { CallParty, WebphoneCall } from '@webphone/calls/webphone-call.model';
import {
  decideOpening,
  findGoingCall,
  followSuccessors,
  nothingOpen,
  type Opening,
  type OpeningEvent,
  readTalk,
} from './opening.model';

const annsNumber = '+15125550101';
const bobsNumber = '+15125550102';
const createEntry = (id: string, phone: string): Interaction => ({ id, channels: [{ phone }] });
/** The list of each tab. Eve has nothing to do with any call. */
const eve = createEntry('eve', '+15125550109');
const ann = createEntry('ann', annsNumber);
const bob = createEntry('bob', bobsNumber);
const interactions = [eve, bob, ann];

const ann1 = { callid: '1', number: annsNumber };
const bob2 = { callid: '2', number: bobsNumber };
const talksWithAnn: OpeningEvent = { name: 'talk-began', client: ann1, isOpen: false };
const talksWithBob: OpeningEvent = { name: 'talk-began', client: bob2, isOpen: false };

/** What the page shows after the events. Each list is there at once, unless it `isLate`. */
function play(start: Partial<Opening>, events: readonly OpeningEvent[], isLate = false) {
  let state: Opening = { ...nothingOpen, ...start };
  for (const event of events) {
    state = decideOpening(state, event);
    if (!isLate) state = decideOpening(state, { name: 'listed', tab: state.tab, interactions });
  }
  return state;
}

const unanswered = { tab: 'Unanswered', open: 'eve' } as const;
const recent = { tab: 'Recent', open: 'eve' } as const;
/** The agent has talked with Ann, and has gone on to Eve since. */
const afterTalk = { client: ann1 };

it.each<[string, Partial<Opening>, readonly OpeningEvent[], Opening['tab'], string | null]>([
  // The page
  ['the first row', {}, [{ name: 'entered', talk: null }], 'Unanswered', 'eve'],
  [
    'whoever was open on the board',
    { open: 'bob' },
    [{ name: 'entered', talk: null }],
    'Unanswered',
    'bob',
  ],
  [
    'the client of a call that goes on, in place of the supervised one',
    { open: 'eve' },
    [{ name: 'entered', talk: { client: ann1, isOpen: false } }],
    'Recent',
    'ann',
  ],
  [
    'the intercepted client from the board',
    { open: 'bob' },
    [{ name: 'entered', talk: 'unnamed' }],
    'Recent',
    'bob',
  ],
  ['nobody for an unnamed call', {}, [{ name: 'entered', talk: 'unnamed' }], 'Recent', null],
  [
    'the intercepted client as soon as the call names them',
    {},
    [{ name: 'entered', talk: 'unnamed' }, talksWithBob],
    'Recent',
    'bob',
  ],
  [
    'nobody once the user has left',
    { ...recent, ...afterTalk },
    [{ name: 'left' }],
    'Unanswered',
    null,
  ],

  // Tabs
  [
    'the first row of a picked tab',
    { open: 'bob' },
    [{ name: 'tab-picked', tab: 'Clients' }],
    'Clients',
    'eve',
  ],
  [
    'the client of the last call among the picked recents',
    { ...unanswered, ...afterTalk },
    [{ name: 'tab-picked', tab: 'Recent' }],
    'Recent',
    'ann',
  ],
  [
    'the same one with internal calls, also after a call',
    { ...recent, ...afterTalk },
    [{ name: 'internal-calls-switched', tab: 'RecentWithInternal' }],
    'RecentWithInternal',
    'eve',
  ],
  ['whom the user picks', recent, [{ name: 'picked', id: 'bob' }], 'Recent', 'bob'],

  // The search
  ['the same one in the search', unanswered, [{ name: 'search-opened' }], 'Unanswered', 'eve'],
  [
    'whoever was open before the search',
    unanswered,
    [{ name: 'search-opened' }, { name: 'picked', id: 'bob' }, { name: 'search-closed' }],
    'Unanswered',
    'eve',
  ],
  [
    'the first row if nobody was open before it',
    {},
    [{ name: 'search-opened' }, { name: 'picked', id: 'bob' }, { name: 'search-closed' }],
    'Unanswered',
    'eve',
  ],
  [
    'somebody who was found and called, once the search closes',
    unanswered,
    [
      { name: 'search-opened' },
      { name: 'picked', id: 'ann' },
      talksWithAnn,
      { name: 'search-closed' },
    ],
    'Recent',
    'ann',
  ],
  [
    'the client of the talk, whatever was looked up since',
    unanswered,
    [
      { name: 'search-opened' },
      talksWithAnn,
      { name: 'picked', id: 'bob' },
      { name: 'search-closed' },
    ],
    'Recent',
    'ann',
  ],
  ['the same one if no search is open', recent, [{ name: 'search-closed' }], 'Recent', 'eve'],
  [
    'whoever was open before the search, when a call rings',
    unanswered,
    [
      { name: 'search-opened' },
      { name: 'picked', id: 'bob' },
      { name: 'call-rang', isBegun: false },
    ],
    'Unanswered',
    'eve',
  ],
  [
    'the one to whom something was begun, when a call rings during the search',
    unanswered,
    [
      { name: 'search-opened' },
      { name: 'picked', id: 'bob' },
      { name: 'call-rang', isBegun: true },
    ],
    'Unanswered',
    'bob',
  ],

  // Calls
  ['the client of a talk', unanswered, [talksWithAnn], 'Recent', 'ann'],
  [
    'the client to whom the agent has switched',
    unanswered,
    [talksWithAnn, talksWithBob],
    'Recent',
    'bob',
  ],
  [
    'the client among the recents with internal calls',
    { tab: 'RecentWithInternal', open: 'eve' },
    [talksWithAnn],
    'RecentWithInternal',
    'ann',
  ],

  // Messages and new clients
  [
    'the receiver of a message, after any call',
    { ...unanswered, ...afterTalk },
    [{ name: 'message-sent', receiverId: 'eve' }],
    'Recent',
    'eve',
  ],
  [
    'the next client while the message to the last one goes out',
    unanswered,
    [{ name: 'message-sent', receiverId: 'bob' }],
    'Unanswered',
    'eve',
  ],
  [
    'the same one after a message from another tab',
    { tab: 'Clients', open: 'eve' },
    [{ name: 'message-sent', receiverId: 'eve' }],
    'Clients',
    'eve',
  ],
  [
    'the list as it was before the search, after a message from there',
    unanswered,
    [
      { name: 'search-opened' },
      { name: 'picked', id: 'bob' },
      { name: 'message-sent', receiverId: 'bob' },
      { name: 'search-closed' },
    ],
    'Unanswered',
    'eve',
  ],
  [
    'a new message, after any call',
    { ...unanswered, ...afterTalk },
    [{ name: 'message-begun' }],
    'Recent',
    NEW_MESSAGE_ID,
  ],
  ['a new client', recent, [{ name: 'client-begun' }], 'Clients', NEW_CONTACT_ID],

  // Links
  [
    'nobody else before the linked client is known',
    unanswered,
    [{ name: 'linked', tab: 'Clients', id: 'ann' }],
    'Clients',
    'eve',
  ],
  [
    'the linked client in place of the search',
    { ...unanswered, beforeSearch: { id: 'bob' } },
    [
      { name: 'linked', tab: 'Clients', id: 'ann' },
      { name: 'link-found', id: 'ann' },
      { name: 'search-closed' },
    ],
    'Clients',
    'ann',
  ],
  [
    'the same one if the linked client is missing',
    unanswered,
    [
      { name: 'linked', tab: 'Clients', id: 'x' },
      { name: 'link-missed', id: 'x' },
    ],
    'Clients',
    'eve',
  ],
  [
    'the first row if the linked client is missing and nobody was open',
    {},
    [
      { name: 'linked', tab: 'Clients', id: 'x' },
      { name: 'link-missed', id: 'x' },
    ],
    'Clients',
    'eve',
  ],
  [
    'whom the user has picked while the link was looked up',
    unanswered,
    [
      { name: 'linked', tab: null, id: 'ann' },
      { name: 'picked', id: 'bob' },
      { name: 'link-found', id: 'ann' },
    ],
    'Unanswered',
    'bob',
  ],
  [
    'the same one on a linked tab, after any call',
    { ...unanswered, ...afterTalk },
    [{ name: 'linked', tab: 'Recent', id: null }],
    'Recent',
    'eve',
  ],
  [
    'the first row of a linked tab',
    {},
    [{ name: 'linked', tab: 'Clients', id: null }],
    'Clients',
    'eve',
  ],
])('shows %s', (_, start, events, tab, open) => {
  expect(play(start, events)).toMatchObject({ tab, open });
});

it('waits for the client of a talk, and for the first row only on their own list', () => {
  const waiting = play({ ...unanswered }, [talksWithAnn], true);
  const list = (tab: Opening['tab'], rows: readonly Interaction[]) =>
    decideOpening(waiting, { name: 'listed', tab, interactions: rows }).open;
  expect(list('Unanswered', interactions)).toBe('eve');
  expect(list('Recent', [eve, bob])).toBe('eve');
  expect(list('Recent', [eve, bob, ann])).toBe('ann');
  // Of several entries with the number, the open one stays.
  const twin = createEntry('twin', annsNumber);
  expect(list('Recent', [twin, ann])).toBe('twin');
  const openTwin: Opening = { ...waiting, open: 'ann' };
  expect(
    decideOpening(openTwin, { name: 'listed', tab: 'Recent', interactions: [twin, ann] }).open,
  ).toBe('ann');
});

it('opens nobody from a list that nobody waits for', () => {
  const settled: Opening = { ...nothingOpen, ...afterTalk, tab: 'Recent' };
  expect(decideOpening(settled, { name: 'listed', tab: 'Recent', interactions })).toBe(settled);
  const empty = play({ ...unanswered }, [{ name: 'tab-picked', tab: 'Clients' }], true);
  expect(decideOpening(empty, { name: 'listed', tab: 'Clients', interactions: [] })).toMatchObject({
    open: null,
    wait: null,
  });
});

it('follows those who have another id by the time they are to open', () => {
  const getCurrentId = (id: string) => ({ old: 'saved', gone: null })[id] ?? null;
  const before = (id: string) =>
    followSuccessors({ ...nothingOpen, beforeSearch: { id } }, getCurrentId).beforeSearch;
  expect([before('old'), before('gone')]).toEqual([{ id: 'saved' }, { id: null }]);
  const linked = { ...nothingOpen, wait: { for: 'entry', id: 'old' } } as const;
  expect(followSuccessors(linked, getCurrentId).wait).toEqual({ for: 'entry', id: 'saved' });
});

const toClient = createParty(annsNumber);
const now = new Date();
const talking = createCall({ callid: 'a', startedParty: toClient, connectedDate: now });
const held: WebphoneCall = { ...talking, callid: 'b', isHold: true };
const consultation: WebphoneCall = { ...talking, callid: 'c', parentReferenceId: 'b' };
const ringing = createCall({ callid: 'd', startedParty: toClient, direction: 'Incoming' });
const supervision = createCall({
  callid: 'e',
  supervision: { command: 'Spy', parties: {}, interceptorParty: null },
});
const wrappedUp = createCall({
  callid: 'f',
  direction: 'Outcamp',
  startedParty: toClient,
  connectedDate: now,
  idleDate: now,
  campaign: { id: '1', status: 'wrapup' } as WebphoneCall['campaign'],
});

it('begins a talk only with a client who hears the agent, or is dialled', () => {
  const dialled = createCall({ callid: 'g', startedParty: toClient });
  const begun = [talking, dialled, held, consultation, ringing, supervision, wrappedUp]
    .map(readTalk)
    .map((talk) => talk?.callid);
  expect(begun).toEqual(['a', 'g', undefined, undefined, undefined, undefined, undefined]);
});

const toBob = createParty(bobsNumber);
const toCid = createParty('+15125550103');
const marcus = createParty('102', { user: { userGuid: 'marcus' } as User });
const coach = createParty('103', { user: { userGuid: 'sv' } as User, role: 'BargeIn' });
it.each<[string, CallParty | null, CallParty[][], CallParty | undefined]>([
  ['nobody while a colleague is there', marcus, [[marcus], [marcus, toClient]], undefined],
  ['whom a colleague hands over', marcus, [[marcus, toClient], [toClient]], toClient],
  ['who began a conference', toClient, [[toClient, toBob]], toClient],
  [
    'the same one while several remain',
    toClient,
    [
      [toClient, toBob, toCid],
      [toBob, toCid],
    ],
    toClient,
  ],
  ['who remains of a conference', toClient, [[toClient, toBob], [toBob]], toBob],
  ['who remains with a supervisor', toClient, [[toBob, coach]], toBob],
  ['the same one when somebody joins', toClient, [[toBob], [toBob, toCid]], toBob],
  ['who has come back', toClient, [[toBob], [toBob, toClient], [toClient]], toClient],
  ['who left a colleague behind', toClient, [[toClient, marcus], [marcus]], toClient],
  ['whom an intercepted call has', null, [[toClient]], toClient],
])('talks with %s', (_, startedParty, changes, expected) => {
  const command = startedParty ? null : 'Intercept';
  const supervision = { ...talking.supervision, command } as const;
  let call: WebphoneCall = { ...talking, startedParty, supervision };
  for (const parties of changes) {
    call = { ...call, parties, successor: findSuccessor(call, parties) };
  }
  expect(readTalk(call)?.number).toBe(expected?.number);
});

it('shows whom the dialer has called when the outcome is asked for', () => {
  expect(readTalk({ ...wrappedUp, successor: toBob })?.number).toBe(annsNumber);
});

it.each<[string, WebphoneCall[], WebphoneCall | undefined, WebphoneCall | undefined]>([
  ['the one in front', [talking, held], held, held],
  ['the one that is consulted about', [talking, held, consultation], consultation, held],
  ['the one that is talked in while another one rings', [held, talking, ringing], ringing, talking],
  ['the one on hold while a colleague is supervised', [held, supervision], supervision, held],
  ['the one that is wrapped up', [wrappedUp], wrappedUp, wrappedUp],
  ['none that only rings or supervises', [ringing, supervision], ringing, undefined],
])('finds the call with a client on entry: %s', (_, calls, active, expected) => {
  expect(findGoingCall(calls, active)).toBe(expected);
});
