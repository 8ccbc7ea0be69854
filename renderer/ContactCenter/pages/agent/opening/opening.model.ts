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
export type Talk = { callid: string; number: string };

/** What to open as soon as it appears in the list. `client` is the client on the current or last call. */
export type Wait = { for: 'first row' } | { for: 'client' } | { for: 'entry'; id: string };

/**
 * What the agent page shows, and what it waits for:
 *
 *            a tab is selected, a talk begins, a link is opened
 *   settled ────────────────────────────────────────────────► waits for the first row, the client
 *      ▲                                                      of the talk or a linked entry
 *      │                                                               │
 *      └───────────────────────────────────────────────────────────────┘
 *           the entry has loaded and opens, or is missing, or the user opens another one
 */
export type Opening = {
  tab: InteractionsTab;
  /** The id of the open conversation. */
  open: string | null;
  /** The client whom the agent is talking to, or talked to last. */
  client: Talk | null;
  /**
   * What opens when the search closes: the previous conversation, or the client of a call that started
   * during the search. Null while no search is open.
   */
  beforeSearch: { id: string | null } | 'client' | null;
  wait: Wait | null;
};

/** A call with a client that was already in progress when the user opened the page. */
export type RunningTalk =
  /** An intercepted call whose client isn't known yet, and may never be. */
  'unnamed' | { client: Talk; isOpen: boolean };

export type OpeningEvent =
  | { name: 'entered'; talk: RunningTalk | null }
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
  /** `isOpen`: the client's conversation is already open. */
  | { name: 'talk-began'; client: Talk; isOpen: boolean }
  | { name: 'message-sent'; receiverId: string }
  | { name: 'message-begun' }
  | { name: 'client-begun' }
  | { name: 'linked'; tab: InteractionsTab | null; id: string | null }
  /** `link-found`: the linked entry has loaded. `link-missed`: everything has loaded without the entry. */
  | { name: 'link-found'; id: string }
  | { name: 'link-missed'; id: string };

export const nothingOpen: Opening = {
  tab: 'Unanswered',
  open: null,
  client: null,
  beforeSearch: null,
  wait: null,
};

const firstRow: Wait = { for: 'first row' };
const clientOfTalk: Wait = { for: 'client' };

/** Returns the state after the event, or the same object if nothing changes. */
export function decideOpening(state: Opening, event: OpeningEvent): Opening {
  switch (event.name) {
    case 'entered': {
      if (!event.talk) return showFirstRowIfEmpty({ ...state, tab: 'Unanswered' });
      // Open nothing. If the intercepted client is known, the supervisor page has already opened them.
      if (event.talk === 'unnamed') return { ...state, tab: 'Recent', wait: null };
      return showClient(state, event.talk);
    }
    case 'left':
      return nothingOpen;

    case 'tab-picked':
      return { ...state, tab: event.tab, wait: firstRow };
    case 'internal-calls-switched':
      return { ...state, tab: event.tab };
    case 'picked':
      return { ...state, open: event.id, wait: null };
    case 'listed': {
      const open = event.tab === state.tab ? findAwaitedId(state, event.interactions) : undefined;
      return open === undefined ? state : { ...state, open, wait: null };
    }

    case 'search-opened':
      return { ...state, beforeSearch: { id: state.open } };
    case 'search-closed':
      return closeSearch(state);
    case 'call-rang':
      // Keep the search result open. Otherwise a dialog about its unsent
      // files would cover the button that answers the call.
      return event.hasUnfinishedWork && state.beforeSearch
        ? { ...state, beforeSearch: null, wait: null }
        : closeSearch(state);

    case 'talk-began':
      return showClient(state, event);

    case 'message-sent':
      // A message that is sent during a search doesn't change the tab that the user returns to.
      return state.tab === 'Unanswered' && !state.beforeSearch && state.open === event.receiverId
        ? { ...state, tab: 'Recent' }
        : state;
    case 'message-begun':
      return openNewEntry(state, 'Recent', NEW_MESSAGE_ID);
    case 'client-begun':
      return openNewEntry(state, 'Clients', NEW_CONTACT_ID);

    case 'linked': {
      const tab = toTab(state, event.tab ?? state.tab);
      const linked: Opening = { ...state, tab, beforeSearch: null, wait: null };
      if (event.id === null) return showFirstRowIfEmpty(linked);
      return event.id === state.open ? linked : { ...linked, wait: { for: 'entry', id: event.id } };
    }
    case 'link-found':
      return isAwaited(state, event.id) ? { ...state, open: event.id, wait: null } : state;
    case 'link-missed':
      return isAwaited(state, event.id) ? showFirstRowIfEmpty({ ...state, wait: null }) : state;
  }
}

export const isAwaited = ({ wait }: Opening, id: string): boolean =>
  wait?.for === 'entry' && wait.id === id;

/** Replaces ids that have changed. `getCurrentId` returns null for a deleted interaction. */
export function replaceOldIds(
  state: Opening,
  getCurrentId: (id: string) => string | null,
): Opening {
  const { wait, beforeSearch } = state;
  const hasPreviousId =
    beforeSearch !== null && beforeSearch !== 'client' && beforeSearch.id !== null;
  return {
    ...state,
    wait: wait?.for === 'entry' ? { ...wait, id: getCurrentId(wait.id) ?? wait.id } : wait,
    beforeSearch: hasPreviousId ? { id: getCurrentId(beforeSearch.id ?? '') } : beforeSearch,
  };
}

/** If the Recent tab is already selected, keeps the user's choice to show or hide internal calls. */
const toTab = ({ tab }: Opening, newTab: InteractionsTab): InteractionsTab =>
  newTab === 'Recent' && isRecentTab(tab) ? tab : newTab;

const showClient = (
  state: Opening,
  { client, isOpen }: { client: Talk; isOpen: boolean },
): Opening => ({
  ...state,
  tab: toTab(state, 'Recent'),
  client,
  beforeSearch: state.beforeSearch && 'client',
  wait: isOpen ? null : clientOfTalk,
});

function closeSearch(state: Opening): Opening {
  const { beforeSearch } = state;
  if (!beforeSearch) return state;
  const closed = { ...state, beforeSearch: null };
  if (beforeSearch === 'client') return { ...closed, wait: clientOfTalk };
  return showFirstRowIfEmpty({ ...closed, open: beforeSearch.id, wait: null });
}

const openNewEntry = (state: Opening, tab: InteractionsTab, open: string): Opening => ({
  ...state,
  tab: toTab(state, tab),
  open,
  beforeSearch: null,
  wait: null,
});

const showFirstRowIfEmpty = (state: Opening): Opening =>
  state.open === null ? { ...state, wait: firstRow } : state;

/** Returns the id to open, null if the list is empty, or undefined if nothing should open yet. */
function findAwaitedId(
  { tab, open, client, wait }: Opening,
  interactions: readonly Interaction[],
): string | null | undefined {
  if (!wait || wait.for === 'entry') return undefined;
  const clientEntry = client && isRecentTab(tab) && findClient(interactions, client.number, open);
  if (clientEntry) return clientEntry.id;
  return wait.for === 'client' ? undefined : (interactions[0]?.id ?? null);
}

/** Finds the entry with this phone number. If there are several, prefers the one that is open. */
function findClient(
  interactions: readonly Interaction[],
  number: string,
  open: string | null,
): Interaction | undefined {
  const withNumber = interactions.filter(matchesConnectedNumbers([number]));
  return withNumber.find(({ id }) => id === open) ?? withNumber[0];
}

/**
 * Returns the client whom the user is talking to, or null while the call is on hold. The wrap-up of a
 * campaign call is always about the client whom the dialer called, even after a transfer.
 */
export function readTalk(call: WebphoneCall): Talk | null {
  const isWrittenUp = WebphoneCampaignCallUtils.isCampaignCallWrapUp(call) && !!call.successor;
  return isWrittenUp || (isWithClient(call) && !call.isHold) ? toTalk(call) : null;
}

/** Returns an ongoing call with a client, which may be on hold or in wrap-up. Prefers the active call. */
export function findRunningCall(
  calls: readonly WebphoneCall[],
  active: WebphoneCall | undefined,
): WebphoneCall | undefined {
  const withClients = calls.filter(
    (call) => isWithClient(call) || WebphoneCampaignCallUtils.isCampaignCallWrapUp(call),
  );
  const activeCallids = [active?.callid, active?.parentReferenceId];
  return (
    withClients.find(({ callid }) => activeCallids.includes(callid)) ??
    withClients.find((call) => !call.isHold) ??
    withClients[0]
  );
}

export function toTalk(call: WebphoneCall): Talk | null {
  const number = findOtherSide(call)?.number;
  return number ? { callid: call.callid, number } : null;
}

export const isSameTalk = (talk: Talk, other: Talk | null): boolean =>
  talk.callid === other?.callid && talk.number === other.number;

const isWithClient = (call: WebphoneCall): boolean =>
  isClientConversation(call) && !isCallIdle(call) && !isConsultativeCall(call);
