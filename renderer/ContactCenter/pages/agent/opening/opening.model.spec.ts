/*
 * Checks the opening model by calling its functions directly on hand-made states, rows and calls.
 * Most cases merge a partial start state over `nothingOpen`, feed events one by one to
 * `getNextState` and simulate the list load that follows, because many events merely record which
 * row to wait for and a later list opens it. Separate tests cover lists that load late, ids that
 * change while something waits, and the choice of the client on a call. Rows and calls are tied
 * together by phone number, so both kinds of fixture share the same numbers.
 */
import type { Interaction } from '@data/interactions/interaction.model';
import { NEW_CONTACT_ID, NEW_MESSAGE_ID } from '@data/interactions/placeholder-interaction.model';
import type { User } from '@data/users/user.model';
import { findSuccessor } from '@webphone/calls/call-rules.model';
import { createCall, createParty } from '@webphone/calls/testing/create-call';
import type { CallParty, WebphoneCall } from '@webphone/calls/webphone-call.model';
import {
  getNextState,
  findOngoingClientCall,
  replaceOutdatedIds,
  nothingOpen,
  type OpeningState,
  type OpeningEvent,
  getCurrentClientCall,
} from './opening.model';

const annsNumber = '+15125550101';
const bobsNumber = '+15125550102';
/**
 * An id and one phone channel are enough here: the model opens a row by its id and finds a
 * client's row by the number.
 */
const createEntry = (id: string, phone: string): Interaction => ({ id, channels: [{ phone }] });
/** Each tab lists these three clients. Eve is never on a call. */
const eve = createEntry('eve', '+15125550109');
const ann = createEntry('ann', annsNumber);
const bob = createEntry('bob', bobsNumber);
/**
 * The order matters. When nothing was open before, 'eve' as the result means that the first row
 * was opened, while 'bob' or 'ann' must have been chosen for another reason.
 */
const interactions = [eve, bob, ann];

const ann1 = { callid: '1', number: annsNumber };
const bob2 = { callid: '2', number: bobsNumber };
/**
 * Since `isClientOpen` is false, this event changes the tab and sets `rowToOpen` to the client,
 * but leaves `openId` alone. Ann's conversation opens with the next list of a Recent tab that
 * contains her number.
 */
const talksWithAnn: OpeningEvent = { name: 'talk-began', clientCall: ann1, isClientOpen: false };
const talksWithBob: OpeningEvent = { name: 'talk-began', clientCall: bob2, isClientOpen: false };

/**
 * `tab` must equal the tab of the state that receives the event, or `getNextState` ignores the
 * list.
 */
const createListedEvent = (
  tab: OpeningState['tab'],
  rows: readonly Interaction[] = interactions,
  isUserWriting = false,
): OpeningEvent => ({ name: 'listed', tab, interactions: rows, isUserWriting });

/**
 * Returns the state after the events. The list of the current tab loads after each event, unless
 * `isLate`.
 */
function applyEvents(
  start: Partial<OpeningState>,
  events: readonly OpeningEvent[],
  isLate = false,
) {
  // Fields that a case leaves out come from `nothingOpen`, so `{}` means the Unanswered tab with
  // no conversation, call, search or awaited row.
  let state: OpeningState = { ...nothingOpen, ...start };
  for (const event of events) {
    state = getNextState(state, event);
    // Uses the tab that the event has just selected, not the one before it. For example,
    // `tab-picked` with 'Clients' keeps 'bob' open and waits for the first row; this list then
    // opens 'eve'.
    if (!isLate) state = getNextState(state, createListedEvent(state.tab));
  }
  return state;
}

const unanswered = { tab: 'Unanswered', openId: 'eve' } as const;
const recent = { tab: 'Recent', openId: 'eve' } as const;
/** The agent talked to Ann and then opened Eve's conversation. */
const afterCall = { clientCall: ann1 };

// The columns are the end of the test name, the start state, the events in order, and the expected
// tab and open id. Take the call during a search after which another result is opened:
// `search-opened` stores 'eve' as the previous conversation, `talk-began` replaces that with the
// client and selects Recent, and the list opens 'ann'. `picked` then opens 'bob', but
// `search-closed` waits for the client again, so the next list returns to 'ann'.
it.each<
  [string, Partial<OpeningState>, readonly OpeningEvent[], OpeningState['tab'], string | null]
>([
  // Entering and leaving the page
  ['the first row', {}, [{ name: 'entered', ongoingCall: null }], 'Unanswered', 'eve'],
  [
    'the conversation that was open on the supervisor page',
    { openId: 'bob' },
    [{ name: 'entered', ongoingCall: null }],
    'Unanswered',
    'bob',
  ],
  [
    'the client of a running call instead of the supervised one',
    { openId: 'eve' },
    [{ name: 'entered', ongoingCall: { clientCall: ann1, isClientOpen: false } }],
    'Recent',
    'ann',
  ],
  [
    'the intercepted client who was open on the supervisor page',
    { openId: 'bob' },
    [{ name: 'entered', ongoingCall: { clientCall: null } }],
    'Recent',
    'bob',
  ],
  [
    'nothing for a call whose client is unknown',
    {},
    [{ name: 'entered', ongoingCall: { clientCall: null } }],
    'Recent',
    null,
  ],
  [
    'the intercepted client as soon as the client is known',
    {},
    [{ name: 'entered', ongoingCall: { clientCall: null } }, talksWithBob],
    'Recent',
    'bob',
  ],
  [
    'nothing after the user has left the page',
    { ...recent, ...afterCall },
    [{ name: 'left' }],
    'Unanswered',
    null,
  ],

  // Selecting a tab
  [
    'the first row of a selected tab',
    { openId: 'bob' },
    [{ name: 'tab-picked', tab: 'Clients' }],
    'Clients',
    'eve',
  ],
  [
    'the client of the last call when the user selects the recents',
    { ...unanswered, ...afterCall },
    [{ name: 'tab-picked', tab: 'Recent' }],
    'Recent',
    'ann',
  ],
  [
    'the same conversation when internal calls are shown, even after a call',
    { ...recent, ...afterCall },
    [{ name: 'internal-calls-switched', tab: 'RecentWithInternal' }],
    'RecentWithInternal',
    'eve',
  ],
  ['the row that the user clicks', recent, [{ name: 'picked', id: 'bob' }], 'Recent', 'bob'],

  // Opening and closing the search
  [
    'the same conversation when the search opens',
    unanswered,
    [{ name: 'search-opened' }],
    'Unanswered',
    'eve',
  ],
  [
    'the previous conversation when the search closes',
    unanswered,
    [{ name: 'search-opened' }, { name: 'picked', id: 'bob' }, { name: 'search-closed' }],
    'Unanswered',
    'eve',
  ],
  [
    'the first row when the search closes and nothing was open before',
    {},
    [{ name: 'search-opened' }, { name: 'picked', id: 'bob' }, { name: 'search-closed' }],
    'Unanswered',
    'eve',
  ],
  [
    'the client whom the user has found and called, when the search closes',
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
    'the client of the call when the search closes, even if another result was opened since',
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
  [
    'the same conversation if no search is open',
    recent,
    [{ name: 'search-closed' }],
    'Recent',
    'eve',
  ],
  [
    'the previous conversation when a call rings during the search',
    unanswered,
    [
      { name: 'search-opened' },
      { name: 'picked', id: 'bob' },
      { name: 'call-rang', hasUnfinishedWork: false },
    ],
    'Unanswered',
    'eve',
  ],
  [
    'the search result with an unfinished text when a call rings',
    unanswered,
    [
      { name: 'search-opened' },
      { name: 'picked', id: 'bob' },
      { name: 'call-rang', hasUnfinishedWork: true },
    ],
    'Unanswered',
    'bob',
  ],

  // During and after calls
  ['the client of a call', unanswered, [talksWithAnn], 'Recent', 'ann'],
  [
    'the client to whom the agent has switched',
    unanswered,
    [talksWithAnn, talksWithBob],
    'Recent',
    'bob',
  ],
  [
    'the client of a call, without hiding the internal calls',
    { tab: 'RecentWithInternal', openId: 'eve' },
    [talksWithAnn],
    'RecentWithInternal',
    'ann',
  ],

  // Sending messages and adding clients
  [
    'the receiver of a message, even after a call',
    { ...unanswered, ...afterCall },
    [{ name: 'message-sent', receiverId: 'eve' }],
    'Recent',
    'eve',
  ],
  [
    'the open client when a message to another client has been sent',
    unanswered,
    [{ name: 'message-sent', receiverId: 'bob' }],
    'Unanswered',
    'eve',
  ],
  [
    'the same tab after a message, unless it is Unanswered',
    { tab: 'Clients', openId: 'eve' },
    [{ name: 'message-sent', receiverId: 'eve' }],
    'Clients',
    'eve',
  ],
  [
    'the previous tab after a message from the search',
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
    'a new message, even after a call',
    { ...unanswered, ...afterCall },
    [{ name: 'message-begun' }],
    'Recent',
    NEW_MESSAGE_ID,
  ],
  ['a new client', recent, [{ name: 'client-begun' }], 'Clients', NEW_CONTACT_ID],

  // Following links to clients
  [
    'the same conversation until the linked client is loaded',
    unanswered,
    [{ name: 'linked', tab: 'Clients', id: 'ann' }],
    'Clients',
    'eve',
  ],
  [
    'the linked client instead of the search',
    { ...unanswered, conversationAfterSearch: { type: 'previous', id: 'bob' } },
    [
      { name: 'linked', tab: 'Clients', id: 'ann' },
      { name: 'link-found', id: 'ann' },
      { name: 'search-closed' },
    ],
    'Clients',
    'ann',
  ],
  [
    'the same conversation if the linked client is missing',
    unanswered,
    [
      { name: 'linked', tab: 'Clients', id: 'x' },
      { name: 'link-missed', id: 'x' },
    ],
    'Clients',
    'eve',
  ],
  [
    'the first row if the linked client is missing and nothing was open',
    {},
    [
      { name: 'linked', tab: 'Clients', id: 'x' },
      { name: 'link-missed', id: 'x' },
    ],
    'Clients',
    'eve',
  ],
  [
    'the row that the user has clicked before the linked client was loaded',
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
    'the same conversation on a linked tab, even after a call',
    { ...unanswered, ...afterCall },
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
])('shows %s', (_, start, events, tab, openId) => {
  // Compares just these two fields, because the rest may still hold a wait. After a link to 'ann'
  // that hasn't loaded, `rowToOpen` names 'ann' while 'eve' stays open, since a `listed` event
  // leaves linked entries to `link-found`.
  expect(applyEvents(start, events)).toMatchObject({ tab, openId });
});

it('opens the client of a call as soon as the list of the current tab has the client', () => {
  // With `isLate`, no list follows the call. The state is already on Recent and waits for the
  // client, but `openId` is still 'eve'.
  const waiting = applyEvents({ ...unanswered }, [talksWithAnn], true);
  // Each list is applied to the same `waiting` state, so the expectations below don't build on one
  // another.
  const list = (tab: OpeningState['tab'], rows: readonly Interaction[]) =>
    getNextState(waiting, createListedEvent(tab, rows)).openId;
  // This list contains Ann, but it belongs to the tab that the call has just left, so it is
  // ignored.
  expect(list('Unanswered', interactions)).toBe('eve');
  // A wait for a client doesn't fall back to the first row. The state stays as it is until a list
  // has the number.
  expect(list('Recent', [eve, bob])).toBe('eve');
  expect(list('Recent', [eve, bob, ann])).toBe('ann');
  // If several entries have the number, the open one stays open.
  const twin = createEntry('twin', annsNumber);
  // Neither matching row is open here, so the first match in list order wins.
  expect(list('Recent', [twin, ann])).toBe('twin');
  const openTwin: OpeningState = { ...waiting, openId: 'ann' };
  // Now the second match is the open one, and it takes precedence over the row above it.
  expect(getNextState(openTwin, createListedEvent('Recent', [twin, ann])).openId).toBe('ann');
});

it('opens nothing if it waits for no row, or if the list is empty', () => {
  const settled: OpeningState = { ...nothingOpen, ...afterCall, tab: 'Recent' };
  // `toBe` demands the same object, not an equal one. The service takes an identical object as the
  // sign that nothing changed. If a copy came back while it waits for a client, it would apply the
  // copy and send `listed` again, without end.
  expect(getNextState(settled, createListedEvent('Recent'))).toBe(settled);
  const empty = applyEvents({ ...unanswered }, [{ name: 'tab-picked', tab: 'Clients' }], true);
  // A loaded list without rows ends the wait and also closes Eve's conversation, because a missing
  // first row becomes null. The service therefore holds back an empty list that is still loading
  // or has failed to load.
  expect(getNextState(empty, createListedEvent('Clients', []))).toMatchObject({
    openId: null,
    rowToOpen: null,
  });
});

it('a list that loads late opens no row while the user is writing, nor afterwards', () => {
  const isUserWriting = true;
  const writing = applyEvents({ openId: 'bob' }, [{ name: 'tab-picked', tab: 'Clients' }], true);
  // The empty list matters too: the check for writing comes before the rows are read, so Bob's
  // conversation isn't closed either.
  for (const rows of [interactions, []]) {
    const listed = getNextState(writing, createListedEvent('Clients', rows, isUserWriting));
    expect(listed.openId).toBe('bob');
    // The wait for the first row was dropped, not postponed. A further list after the user has
    // stopped writing finds nothing to open and returns the same object.
    expect(getNextState(listed, createListedEvent('Clients'))).toBe(listed);
    // Selecting a tab sets a new wait, so the earlier writing has no lasting effect. No call is
    // stored, so Recent opens its first row.
    expect(applyEvents(listed, [{ name: 'tab-picked', tab: 'Recent' }]).openId).toBe('eve');
  }
  // Writing cancels a wait for the first row, but not one for the client on a call, so Ann opens
  // although the cursor is in a text field.
  const called = applyEvents({ openId: 'bob' }, [talksWithAnn], true);
  const listed = createListedEvent('Recent', interactions, isUserWriting);
  expect(getNextState(called, listed).openId).toBe('ann');
});

it('uses the current ids of the entries that it will open later', () => {
  // 'old' has been given a new id, and 'gone' has none. Any other id also yields null.
  const getCurrentId = (id: string) => ({ old: 'saved', gone: null })[id] ?? null;
  const readOpenAfterSearch = (id: string) =>
    replaceOutdatedIds(
      { ...nothingOpen, conversationAfterSearch: { type: 'previous', id } },
      getCurrentId,
    ).conversationAfterSearch;
  // A conversation that can't be found becomes null instead of keeping its old id. When the search
  // closes, null leads to the first row rather than to an entry that no longer exists.
  expect([readOpenAfterSearch('old'), readOpenAfterSearch('gone')]).toEqual([
    { type: 'previous', id: 'saved' },
    { type: 'previous', id: null },
  ]);
  // A linked entry is treated differently when no current id is found: it keeps its id, because it
  // may simply not have loaded yet. Here 'old' does have a current id, so the wait moves to
  // 'saved'.
  const linked = { ...nothingOpen, rowToOpen: { type: 'entry', id: 'old' } } as const;
  expect(replaceOutdatedIds(linked, getCurrentId).rowToOpen).toEqual({
    type: 'entry',
    id: 'saved',
  });
});

const toClient = createParty(annsNumber);
const now = new Date();
const talking = createCall({ callid: 'a', startedParty: toClient, connectedDate: now });
/**
 * Differs from `talking` in its callid and the hold alone, so a different result for the two comes
 * from the hold.
 */
const held: WebphoneCall = { ...talking, callid: 'b', isHold: true };
/**
 * The parent reference 'b' is the callid of `held`. It marks this call as a consultation and leads
 * `findOngoingClientCall` back to the main call.
 */
const consultation: WebphoneCall = { ...talking, callid: 'c', parentReferenceId: 'b' };
const ringing = createCall({ callid: 'd', startedParty: toClient, direction: 'Incoming' });
const supervision = createCall({
  callid: 'e',
  supervision: { command: 'Spy', parties: {}, interceptorParty: null },
});
/**
 * The call has been connected and has ended, but its campaign is still in wrap-up. The cast allows
 * a campaign with nothing but an id and a status.
 */
const wrappedUp = createCall({
  callid: 'f',
  direction: 'Outcamp',
  startedParty: toClient,
  connectedDate: now,
  idleDate: now,
  campaign: { id: '1', status: 'wrapup' } as WebphoneCall['campaign'],
});

it('finds a current client only if the client hears the agent or is being dialled', () => {
  // Has no connection date, like `ringing`, but isn't incoming. Its client counts as soon as the
  // agent dials.
  const dialled = createCall({ callid: 'g', startedParty: toClient });
  const begun = [talking, dialled, held, consultation, ringing, supervision, wrappedUp]
    .map(getCurrentClientCall)
    .map((clientCall) => clientCall?.callid);
  // The results keep the order of the calls above. `held` drops out because of the hold, and
  // `wrappedUp` because a call in wrap-up counts here only if it has a `successor`.
  expect(begun).toEqual(['a', 'g', undefined, undefined, undefined, undefined, undefined]);
});

const toBob = createParty(bobsNumber);
const toCid = createParty('+15125550103');
/**
 * A party with a `user` stands for a colleague; the clients above have none.
 */
const marcus = createParty('102', { user: { userGuid: 'marcus' } as User });
const coach = createParty('103', { user: { userGuid: 'sv' } as User, role: 'BargeIn' });
// The columns are the end of the test name, the party with whom the call started, the parties
// after each change, and the expected client. An undefined client means that
// `getCurrentClientCall` must return null.
it.each<[string, CallParty | null, CallParty[][], CallParty | undefined]>([
  ['nobody while a colleague is on the call', marcus, [[marcus], [marcus, toClient]], undefined],
  [
    'the client whom a colleague has transferred',
    marcus,
    [[marcus, toClient], [toClient]],
    toClient,
  ],
  ['the first client of a conference', toClient, [[toClient, toBob]], toClient],
  [
    'the first client while several other people remain',
    toClient,
    [
      [toClient, toBob, toCid],
      [toBob, toCid],
    ],
    toClient,
  ],
  ['the last client on a conference', toClient, [[toClient, toBob], [toBob]], toBob],
  ['the last client beside a supervisor', toClient, [[toBob, coach]], toBob],
  ['the same client when another one joins', toClient, [[toBob], [toBob, toCid]], toBob],
  ['the client who has come back', toClient, [[toBob], [toBob, toClient], [toClient]], toClient],
  [
    'the client who has left, if only a colleague remains',
    toClient,
    [[toClient, marcus], [marcus]],
    toClient,
  ],
  ['the client of an intercepted call', null, [[toClient]], toClient],
])('talks with %s', (_, startedParty, changes, expected) => {
  // A case without a started party stands for an intercepted call, whose client has to come from
  // the parties alone.
  const command = startedParty ? null : 'Intercept';
  const supervision = { ...talking.supervision, command } as const;
  let call: WebphoneCall = { ...talking, startedParty, supervision };
  for (const parties of changes) {
    // `findSuccessor` receives the call as it was before this change, together with the new
    // parties, so the changes must be applied one at a time and in order. The history decides: Bob
    // and Cid remain at the end of two cases, but the result is Bob if he was alone on the call
    // before, and the first client if all three were on it.
    call = { ...call, parties, successor: findSuccessor(call, parties) };
  }
  expect(getCurrentClientCall(call)?.number).toBe(expected?.number);
});

it('returns to the client whom the dialer has called when the agent chooses the outcome', () => {
  // The `successor` is what makes this call count, since the same call without one gives null
  // above. Even so, the result is Ann, whom the dialer called, and not Bob, who came after her.
  expect(getCurrentClientCall({ ...wrappedUp, successor: toBob })?.number).toBe(annsNumber);
});

// The columns are the end of the test name, all calls, the active call and the expected call. The
// active call may be one that can't be the result, such as a consultation, a ringing call or a
// supervision.
it.each<[string, WebphoneCall[], WebphoneCall | undefined, WebphoneCall | undefined]>([
  ['the active call', [talking, held], held, held],
  ['the main call of an active consultation', [talking, held, consultation], consultation, held],
  [
    'the call in which the agent talks while another one rings',
    [held, talking, ringing],
    ringing,
    talking,
  ],
  ['the held call while the agent supervises a colleague', [held, supervision], supervision, held],
  ['the call in its wrap-up', [wrappedUp], wrappedUp, wrappedUp],
  ['no call that only rings or supervises', [ringing, supervision], ringing, undefined],
])('finds %s when the agent opens the page', (_, calls, active, expected) => {
  // The search tries the active call or its main call, then a call that isn't on hold, then the
  // first one left. With `held`, `talking` and an active `ringing`, the ringing call is filtered
  // out, so nothing matches the active one and `talking` wins although `held` comes first.
  expect(findOngoingClientCall(calls, active)).toBe(expected);
});
