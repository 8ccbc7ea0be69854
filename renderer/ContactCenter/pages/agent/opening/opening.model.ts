import { matchesConnectedNumbers } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { type InteractionsTab, isRecentTab } from '@data/interactions/interactions-tab.model';
import { NEW_CONTACT_ID, NEW_MESSAGE_ID } from '@data/interactions/placeholder-interaction.model';
import {
  findOtherSide,
  isCallIdle,
  isClientConversation,
  isConsultativeCall,
  WebphoneCampaignCallUtils,
} from '@webphone/calls/call-rules.model';
import type { WebphoneCall } from '@webphone/calls/webphone-call.model';

/** A phone call with a client. After a transfer, the same call can continue with another client. */
export type ClientCall = { callid: string; number: string };

/** A row to open as soon as the list has it. `client` is the client on the current or last call. */
export type AwaitedRow = { type: 'first row' } | { type: 'client' } | { type: 'entry'; id: string };

/**
 * What the agent page shows, and what it waits for:
 *
 *            a tab is selected, a call with a client begins, a link is opened
 *   settled ────────────────────────────────────────────────► waits for the first row, the client
 *      ▲                                                      on the call or a linked entry
 *      │                                                               │
 *      └───────────────────────────────────────────────────────────────┘
 *           the entry has loaded and opens, or is missing, or the user opens another one
 */
export type OpeningState = {
  tab: InteractionsTab;
  /** The id of the open conversation. */
  openId: string | null;
  /** The current or last call with a client. */
  clientCall: ClientCall | null;
  /**
   * What opens when the search closes: the previous conversation, or the client of a call that started
   * during the search. Null while no search is open.
   */
  openAfterSearch: { type: 'previous'; id: string | null } | { type: 'client' } | null;
  awaitedRow: AwaitedRow | null;
};

/** A call with a client that was already in progress when the user opened the page. */
export type OngoingCall =
  | StartedCall
  /** An intercepted call whose client isn't known yet, and may never be. */
  | { clientCall: null };
/** `isClientOpen`: the client's conversation is already open. */
type StartedCall = { clientCall: ClientCall; isClientOpen: boolean };

export type OpeningEvent =
  | { name: 'entered'; ongoingCall: OngoingCall | null }
  | { name: 'left' }
  | { name: 'tab-picked'; tab: InteractionsTab }
  | { name: 'internal-calls-switched'; tab: InteractionsTab }
  /** The user has clicked a row or a search result. */
  | { name: 'picked'; id: string }
  /** The list of a tab has loaded or changed. */
  | { name: 'listed'; tab: InteractionsTab; interactions: readonly Interaction[] }
  | { name: 'search-opened' }
  | { name: 'search-closed' }
  /** `hasUnfinishedWork`: the open conversation has unfinished text or unsent files. */
  | { name: 'call-rang'; hasUnfinishedWork: boolean }
  | ({ name: 'talk-began' } & StartedCall)
  | { name: 'message-sent'; receiverId: string }
  | { name: 'message-begun' }
  | { name: 'client-begun' }
  | { name: 'linked'; tab: InteractionsTab | null; id: string | null }
  /** `link-found`: the linked entry has loaded. `link-missed`: everything has loaded without the entry. */
  | { name: 'link-found'; id: string }
  | { name: 'link-missed'; id: string };

export const nothingOpen: OpeningState = {
  tab: 'Unanswered',
  openId: null,
  clientCall: null,
  openAfterSearch: null,
  awaitedRow: null,
};

/** Returns the state after the event, or the same object if nothing changes. */
export function getNextState(state: OpeningState, event: OpeningEvent): OpeningState {
  switch (event.name) {
    case 'entered':
      return enterPage(state, event.ongoingCall);
    case 'left':
      return nothingOpen;

    case 'tab-picked':
      return { ...state, tab: event.tab, awaitedRow: { type: 'first row' } };
    case 'internal-calls-switched':
      return { ...state, tab: event.tab };
    case 'picked':
      return openConversation(state, event.id);
    case 'listed':
      return event.tab === state.tab ? openAwaitedRow(state, event.interactions) : state;

    case 'search-opened':
      return { ...state, openAfterSearch: { type: 'previous', id: state.openId } };
    case 'search-closed':
      return closeSearch(state);
    case 'call-rang':
      // Keep the search result open if it has unfinished work. Otherwise a dialog about its unsent
      // files would cover the button that answers the call.
      return event.hasUnfinishedWork ? closeSearchAndKeepResult(state) : closeSearch(state);

    case 'talk-began':
      return showClientOnCall(state, event);

    case 'message-sent': {
      // A message that is sent during a search doesn't change the tab that the user returns to.
      const isReceiverOpenInTab = state.openId === event.receiverId && !isSearchOpen(state);
      const mustLeaveTab = isReceiverOpenInTab && state.tab === 'Unanswered';
      return mustLeaveTab ? { ...state, tab: 'Recent' } : state;
    }
    case 'message-begun':
      return openNewEntry(state, 'Recent', NEW_MESSAGE_ID);
    case 'client-begun':
      return openNewEntry(state, 'Clients', NEW_CONTACT_ID);

    case 'linked':
      return followLink(state, event.tab ?? state.tab, event.id);
    case 'link-found':
      return isAwaited(state, event.id) ? openConversation(state, event.id) : state;
    case 'link-missed':
      return isAwaited(state, event.id)
        ? awaitFirstRowIfNothingOpen({ ...state, awaitedRow: null })
        : state;
  }
}

export const isSearchOpen = ({ openAfterSearch }: OpeningState): boolean =>
  openAfterSearch !== null;

/** Whether the page waits for the linked entry with this id. */
export const isAwaited = ({ awaitedRow }: OpeningState, id: string): boolean =>
  awaitedRow?.type === 'entry' && awaitedRow.id === id;

/** Replaces outdated ids in the state. `getCurrentId` returns null for a deleted interaction. */
export function replaceOutdatedIds(
  state: OpeningState,
  getCurrentId: (id: string) => string | null,
): OpeningState {
  let { awaitedRow, openAfterSearch } = state;
  if (awaitedRow?.type === 'entry') {
    awaitedRow = { type: 'entry', id: getCurrentId(awaitedRow.id) ?? awaitedRow.id };
  }
  if (openAfterSearch?.type === 'previous' && openAfterSearch.id !== null) {
    openAfterSearch = { type: 'previous', id: getCurrentId(openAfterSearch.id) };
  }
  return { ...state, awaitedRow, openAfterSearch };
}

function enterPage(state: OpeningState, ongoingCall: OngoingCall | null): OpeningState {
  if (!ongoingCall) return awaitFirstRowIfNothingOpen({ ...state, tab: 'Unanswered' });
  // Open nothing. If the intercepted client is known, the supervisor page has already opened them.
  if (ongoingCall.clientCall === null) return { ...state, tab: 'Recent', awaitedRow: null };
  return showClientOnCall(state, ongoingCall);
}

function followLink(
  state: OpeningState,
  linkedTab: InteractionsTab,
  linkedId: string | null,
): OpeningState {
  const tab = keepInternalCalls(state.tab, linkedTab);
  const stateOnLinkedTab = { ...state, tab, openAfterSearch: null, awaitedRow: null };
  if (linkedId === null) return awaitFirstRowIfNothingOpen(stateOnLinkedTab);
  if (linkedId === state.openId) return stateOnLinkedTab;
  return { ...stateOnLinkedTab, awaitedRow: { type: 'entry', id: linkedId } };
}

/** If the Recent tab is already selected, keeps the user's choice to show or hide internal calls. */
const keepInternalCalls = (tab: InteractionsTab, newTab: InteractionsTab): InteractionsTab =>
  newTab === 'Recent' && isRecentTab(tab) ? tab : newTab;

const showClientOnCall = (
  state: OpeningState,
  { clientCall, isClientOpen }: StartedCall,
): OpeningState => ({
  ...state,
  tab: keepInternalCalls(state.tab, 'Recent'),
  clientCall,
  openAfterSearch: isSearchOpen(state) ? { type: 'client' } : null,
  awaitedRow: isClientOpen ? null : { type: 'client' },
});

function closeSearch(state: OpeningState): OpeningState {
  const { openAfterSearch } = state;
  if (!openAfterSearch) return state;
  if (openAfterSearch.type === 'client') {
    return { ...state, openAfterSearch: null, awaitedRow: { type: 'client' } };
  }
  return awaitFirstRowIfNothingOpen({
    ...state,
    openId: openAfterSearch.id,
    openAfterSearch: null,
    awaitedRow: null,
  });
}

const closeSearchAndKeepResult = (state: OpeningState): OpeningState =>
  isSearchOpen(state) ? { ...state, openAfterSearch: null, awaitedRow: null } : state;

const openConversation = (state: OpeningState, id: string | null): OpeningState => ({
  ...state,
  openId: id,
  awaitedRow: null,
});

const openNewEntry = (
  state: OpeningState,
  tab: InteractionsTab,
  newEntryId: string,
): OpeningState => ({
  ...state,
  tab: keepInternalCalls(state.tab, tab),
  openId: newEntryId,
  openAfterSearch: null,
  awaitedRow: null,
});

const awaitFirstRowIfNothingOpen = (state: OpeningState): OpeningState =>
  state.openId === null ? { ...state, awaitedRow: { type: 'first row' } } : state;

/** Opens the awaited row if the list has it. An awaited first row gives way to the client on the call. */
function openAwaitedRow(state: OpeningState, interactions: readonly Interaction[]): OpeningState {
  const { tab, openId, clientCall, awaitedRow } = state;
  if (!awaitedRow || awaitedRow.type === 'entry') return state;
  if (clientCall && isRecentTab(tab)) {
    const clientRow = findClientRow(interactions, clientCall.number, openId);
    if (clientRow) return openConversation(state, clientRow.id);
  }
  if (awaitedRow.type === 'client') return state;
  return openConversation(state, interactions[0]?.id ?? null);
}

/** Finds the row with this phone number. If there are several, prefers the open conversation. */
function findClientRow(
  interactions: readonly Interaction[],
  phoneNumber: string,
  openId: string | null,
): Interaction | undefined {
  const clientRows = interactions.filter(matchesConnectedNumbers([phoneNumber]));
  return clientRows.find(({ id }) => id === openId) ?? clientRows[0];
}

/**
 * Returns the client whom the user is talking to, or null while the call is on hold. The wrap-up of a
 * campaign call is always about the client whom the dialer called, even after a transfer.
 */
export function getCurrentClientCall(call: WebphoneCall): ClientCall | null {
  const isWrapUpAfterTransfer =
    WebphoneCampaignCallUtils.isCampaignCallWrapUp(call) && !!call.successor;
  const isTalkingToClient = isOngoingClientCall(call) && !call.isHold;
  return isTalkingToClient || isWrapUpAfterTransfer ? toClientCall(call) : null;
}

/** Returns an ongoing call with a client, which may be on hold or in wrap-up. Prefers the active call. */
export function findOngoingClientCall(
  calls: readonly WebphoneCall[],
  activeCall: WebphoneCall | undefined,
): WebphoneCall | undefined {
  const clientCalls = calls.filter(
    (call) => isOngoingClientCall(call) || WebphoneCampaignCallUtils.isCampaignCallWrapUp(call),
  );
  const isActiveOrItsMainCall = ({ callid }: WebphoneCall) =>
    callid === activeCall?.callid || callid === activeCall?.parentReferenceId;
  return (
    clientCalls.find(isActiveOrItsMainCall) ??
    clientCalls.find((call) => !call.isHold) ??
    clientCalls[0]
  );
}

export function toClientCall(call: WebphoneCall): ClientCall | null {
  const number = findOtherSide(call)?.number;
  return number ? { callid: call.callid, number } : null;
}

export const isSameClientCall = (clientCall: ClientCall, otherCall: ClientCall | null): boolean =>
  clientCall.callid === otherCall?.callid && clientCall.number === otherCall.number;

const isOngoingClientCall = (call: WebphoneCall): boolean =>
  isClientConversation(call) && !isCallIdle(call) && !isConsultativeCall(call);
