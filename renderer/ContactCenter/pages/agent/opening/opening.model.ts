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

/** The row to open as soon as it appears in the list. "client" means the client on `clientCall`. */
export type RowToOpen = { type: 'first row' } | { type: 'client' } | { type: 'entry'; id: string };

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
  /** The ongoing or latest call with a client. */
  clientCall: ClientCall | null;
  /**
   * What opens when the search closes: the conversation from before the search, or the client whose
   * call started during the search. Null while the search is closed.
   */
  conversationAfterSearch: { type: 'previous'; id: string | null } | { type: 'client' } | null;
  rowToOpen: RowToOpen | null;
};

/** A call with a client that started before the user opened the page. */
export type OngoingCall =
  | StartedCall
  /** An intercepted call, until the platform has reported who the client is. */
  | { clientCall: null };
/** `isClientOpen` is true if the client's conversation is already open. */
type StartedCall = { clientCall: ClientCall; isClientOpen: boolean };

/**
 * A tab's list has loaded or changed. `isUserWriting` is true if the cursor is in a text field of the
 * open conversation or its contact.
 */
type ListedEvent = {
  name: 'listed';
  tab: InteractionsTab;
  interactions: readonly Interaction[];
  isUserWriting: boolean;
};

export type OpeningEvent =
  | { name: 'entered'; ongoingCall: OngoingCall | null }
  | { name: 'left' }
  | { name: 'tab-picked'; tab: InteractionsTab }
  | { name: 'internal-calls-switched'; tab: InteractionsTab }
  /** The user has clicked a row or a search result. */
  | { name: 'picked'; id: string }
  | ListedEvent
  | { name: 'search-opened' }
  | { name: 'search-closed' }
  /** `hasUnfinishedWork` is true if the open conversation has unfinished text or unsent files. */
  | { name: 'call-rang'; hasUnfinishedWork: boolean }
  | ({ name: 'talk-began' } & StartedCall)
  | { name: 'message-sent'; receiverId: string }
  | { name: 'message-begun' }
  | { name: 'client-begun' }
  | { name: 'linked'; tab: InteractionsTab | null; id: string | null }
  /** The linked entry has loaded. */
  | { name: 'link-found'; id: string }
  /** All lists have loaded, but the linked entry isn't in any of them. */
  | { name: 'link-missed'; id: string };

export const nothingOpen: OpeningState = {
  tab: 'Unanswered',
  openId: null,
  clientCall: null,
  conversationAfterSearch: null,
  rowToOpen: null,
};

/** Returns the state after the event, or the same object if nothing changes. */
export function getNextState(state: OpeningState, event: OpeningEvent): OpeningState {
  switch (event.name) {
    case 'entered':
      return enterPage(state, event.ongoingCall);
    case 'left':
      return nothingOpen;

    case 'tab-picked':
      return { ...state, tab: event.tab, rowToOpen: { type: 'first row' } };
    case 'internal-calls-switched':
      return { ...state, tab: event.tab };
    case 'picked':
      return openConversation(state, event.id);
    case 'listed':
      return event.tab === state.tab ? openRowIfListed(state, event) : state;

    case 'search-opened':
      return { ...state, conversationAfterSearch: { type: 'previous', id: state.openId } };
    case 'search-closed':
      return closeSearch(state);
    case 'call-rang':
      // Don't close a conversation with unfinished work, because a dialog about unsent files would
      // cover the button that answers the call.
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
      return isLinkPending(state, event.id) ? openConversation(state, event.id) : state;
    case 'link-missed':
      return isLinkPending(state, event.id)
        ? openFirstRowIfNothingOpen({ ...state, rowToOpen: null })
        : state;
  }
}

export const isSearchOpen = ({ conversationAfterSearch }: OpeningState): boolean =>
  conversationAfterSearch !== null;

/** Whether the page is still waiting for the linked entry with this id to load. */
export const isLinkPending = ({ rowToOpen }: OpeningState, id: string): boolean =>
  rowToOpen?.type === 'entry' && rowToOpen.id === id;

/**
 * Replaces the ids of interactions that have been given a new id. `findCurrentId` returns null for
 * an interaction that was deleted or hasn't loaded yet.
 */
export function replaceOutdatedIds(
  state: OpeningState,
  findCurrentId: (id: string) => string | null,
): OpeningState {
  let { rowToOpen, conversationAfterSearch } = state;
  if (rowToOpen?.type === 'entry') {
    const currentId = findCurrentId(rowToOpen.id);
    const hasLinkedEntryLoaded = currentId !== null;
    if (hasLinkedEntryLoaded) rowToOpen = { type: 'entry', id: currentId };
  }
  if (conversationAfterSearch?.type === 'previous') {
    const { id: idOpenBeforeSearch } = conversationAfterSearch;
    const currentId = idOpenBeforeSearch === null ? null : findCurrentId(idOpenBeforeSearch);
    conversationAfterSearch = { type: 'previous', id: currentId };
  }
  return { ...state, rowToOpen, conversationAfterSearch };
}

function enterPage(state: OpeningState, ongoingCall: OngoingCall | null): OpeningState {
  if (!ongoingCall) return openFirstRowIfNothingOpen({ ...state, tab: 'Unanswered' });
  // Don't open a row. The supervisor page may already have opened the client's conversation.
  const isClientUnknown = ongoingCall.clientCall === null;
  if (isClientUnknown) return { ...state, tab: 'Recent', rowToOpen: null };
  return showClientOnCall(state, ongoingCall);
}

function followLink(
  state: OpeningState,
  linkedTab: InteractionsTab,
  linkedId: string | null,
): OpeningState {
  const tab = getTabToSelect(state.tab, linkedTab);
  const stateOnLinkedTab = { ...state, tab, conversationAfterSearch: null, rowToOpen: null };
  if (linkedId === null) return openFirstRowIfNothingOpen(stateOnLinkedTab);
  if (linkedId === state.openId) return stateOnLinkedTab;
  return { ...stateOnLinkedTab, rowToOpen: { type: 'entry', id: linkedId } };
}

/**
 * Returns the tab to select. There are two Recent tabs, with and without internal calls. A request
 * for the Recent tab doesn't switch between them.
 */
function getTabToSelect(
  currentTab: InteractionsTab,
  requestedTab: InteractionsTab,
): InteractionsTab {
  const isAlreadySelected = requestedTab === 'Recent' && isRecentTab(currentTab);
  return isAlreadySelected ? currentTab : requestedTab;
}

const showClientOnCall = (
  state: OpeningState,
  { clientCall, isClientOpen }: StartedCall,
): OpeningState => ({
  ...state,
  tab: getTabToSelect(state.tab, 'Recent'),
  clientCall,
  conversationAfterSearch: isSearchOpen(state) ? { type: 'client' } : null,
  rowToOpen: isClientOpen ? null : { type: 'client' },
});

function closeSearch(state: OpeningState): OpeningState {
  const { conversationAfterSearch } = state;
  if (!conversationAfterSearch) return state;
  if (conversationAfterSearch.type === 'client') {
    return { ...state, conversationAfterSearch: null, rowToOpen: { type: 'client' } };
  }
  return openFirstRowIfNothingOpen({
    ...state,
    openId: conversationAfterSearch.id,
    conversationAfterSearch: null,
    rowToOpen: null,
  });
}

const closeSearchAndKeepResult = (state: OpeningState): OpeningState =>
  isSearchOpen(state) ? { ...state, conversationAfterSearch: null, rowToOpen: null } : state;

const openConversation = (state: OpeningState, id: string | null): OpeningState => ({
  ...state,
  openId: id,
  rowToOpen: null,
});

const openNewEntry = (
  state: OpeningState,
  tab: InteractionsTab,
  newEntryId: string,
): OpeningState => ({
  ...state,
  tab: getTabToSelect(state.tab, tab),
  openId: newEntryId,
  conversationAfterSearch: null,
  rowToOpen: null,
});

const openFirstRowIfNothingOpen = (state: OpeningState): OpeningState =>
  state.openId === null ? { ...state, rowToOpen: { type: 'first row' } } : state;

/**
 * Opens the row in `rowToOpen` if the list contains that row. On the Recent tab, opens the client
 * of the latest call instead of the first row, if the list contains that client.
 */
function openRowIfListed(
  state: OpeningState,
  { interactions, isUserWriting }: ListedEvent,
): OpeningState {
  const { tab, openId, clientCall, rowToOpen } = state;
  const isOpenedByLink = rowToOpen?.type === 'entry';
  if (!rowToOpen || isOpenedByLink) return state;
  // A list that loads late must not interrupt the user, not even after the user has finished.
  if (rowToOpen.type === 'first row' && isUserWriting) return { ...state, rowToOpen: null };
  if (clientCall && isRecentTab(tab)) {
    const clientRow = findClientRow(interactions, clientCall.number, openId);
    if (clientRow) return openConversation(state, clientRow.id);
  }
  const mustWaitForClient = rowToOpen.type === 'client';
  if (mustWaitForClient) return state;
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
 * Returns the client whom the user is talking to, or null while the call is on hold. During the
 * wrap-up after a transfer, returns the client whom the dialer called.
 */
export function getCurrentClientCall(call: WebphoneCall): ClientCall | null {
  const isWrapUpAfterTransfer =
    WebphoneCampaignCallUtils.isCampaignCallWrapUp(call) && !!call.successor;
  const isTalkingToClient = isOngoingClientCall(call) && !call.isHold;
  return isTalkingToClient || isWrapUpAfterTransfer ? toClientCall(call) : null;
}

/**
 * Returns an ongoing call with a client. Calls on hold or in wrap-up count as ongoing. Prefers the
 * active call.
 */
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
