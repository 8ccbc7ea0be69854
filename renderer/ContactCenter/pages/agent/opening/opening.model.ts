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

/** A call with a client. Another client may go on with the same call, after a transfer. */
export type Talk = { callid: string; number: string };

/** Who opens next. `client` is the one of the call, and the first row gives way to them too. */
export type Wait = { for: 'first row' } | { for: 'client' } | { for: 'entry'; id: string };

/**
 * What the agent's page shows, and whom it waits for:
 *
 *            a tab is picked, a talk begins, a link is taken
 *   settled ────────────────────────────────────────────────► waits for the first row, the client
 *      ▲                                                      of the talk or a linked entry
 *      │                                                               │
 *      └───────────────────────────────────────────────────────────────┘
 *           they have come and open, or can't be found, or the user has opened somebody
 */
export type Opening = {
  tab: InteractionsTab;
  /** The conversation on screen. */
  open: string | null;
  /** With whom the agent talks, or has talked last. */
  client: Talk | null;
  /**
   * Who opens when the search closes: whoever was open before it, or the client with whom the agent
   * talks since. Null while no search is open.
   */
  beforeSearch: { id: string | null } | 'client' | null;
  wait: Wait | null;
};

/** The call with a client that goes on when the user comes to the page. */
export type GoingTalk =
  /** An intercepted call names its client later, or never. */
  'unnamed' | { client: Talk; isOpen: boolean };

export type OpeningEvent =
  | { name: 'entered'; talk: GoingTalk | null }
  | { name: 'left' }
  | { name: 'tab-picked'; tab: InteractionsTab }
  | { name: 'internal-calls-switched'; tab: InteractionsTab }
  /** The user has clicked a row or a result of the search. */
  | { name: 'picked'; id: string }
  /** The list of a tab has come or changed. */
  | { name: 'listed'; tab: InteractionsTab; interactions: readonly Interaction[] }
  | { name: 'search-opened' }
  | { name: 'search-closed' }
  /** `isBegun`: something was begun in the open conversation, or files are attached. */
  | { name: 'call-rang'; isBegun: boolean }
  /** `isOpen`: the conversation on screen is that of the client. */
  | { name: 'talk-began'; client: Talk; isOpen: boolean }
  | { name: 'message-sent'; receiverId: string }
  | { name: 'message-begun' }
  | { name: 'client-begun' }
  | { name: 'linked'; tab: InteractionsTab | null; id: string | null }
  /** The page knows the linked entry, or has loaded everything without it. */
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

/**
 * Returns what the agent's page shows after the event, and whom it waits for. Returns the same state
 * for an event that changes nothing.
 */
export function decideOpening(state: Opening, event: OpeningEvent): Opening {
  switch (event.name) {
    case 'entered': {
      if (!event.talk) return showSomebody({ ...state, tab: 'Unanswered' });
      // Beside the board was the client of the intercepted call, or nobody.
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
      const open = event.tab === state.tab ? findAwaited(state, event.interactions) : undefined;
      return open === undefined ? state : { ...state, open, wait: null };
    }

    case 'search-opened':
      return { ...state, beforeSearch: { id: state.open } };
    case 'search-closed':
      return closeSearch(state);
    case 'call-rang':
      // A question about the files would stand before the button that answers the call.
      return event.isBegun && state.beforeSearch
        ? { ...state, beforeSearch: null, wait: null }
        : closeSearch(state);

    case 'talk-began':
      return showClient(state, event);

    case 'message-sent':
      // A message from the search doesn't change the list below it.
      return state.tab === 'Unanswered' && !state.beforeSearch && state.open === event.receiverId
        ? { ...state, tab: 'Recent' }
        : state;
    case 'message-begun':
      return begin(state, 'Recent', NEW_MESSAGE_ID);
    case 'client-begun':
      return begin(state, 'Clients', NEW_CONTACT_ID);

    case 'linked': {
      const tab = toTab(state, event.tab ?? state.tab);
      const linked: Opening = { ...state, tab, beforeSearch: null, wait: null };
      if (event.id === null) return showSomebody(linked);
      return event.id === state.open ? linked : { ...linked, wait: { for: 'entry', id: event.id } };
    }
    case 'link-found':
      return isAwaited(state, event.id) ? { ...state, open: event.id, wait: null } : state;
    case 'link-missed':
      return isAwaited(state, event.id) ? showSomebody({ ...state, wait: null }) : state;
  }
}

export const isAwaited = ({ wait }: Opening, id: string): boolean =>
  wait?.for === 'entry' && wait.id === id;

/**
 * Whoever has taken the place of an entry is waited for in its place. `getCurrentId` returns null for
 * an entry that has gone.
 */
export function followSuccessors(
  state: Opening,
  getCurrentId: (id: string) => string | null,
): Opening {
  const { wait, beforeSearch } = state;
  const hasMemory = beforeSearch !== null && beforeSearch !== 'client' && beforeSearch.id !== null;
  return {
    ...state,
    wait: wait?.for === 'entry' ? { ...wait, id: getCurrentId(wait.id) ?? wait.id } : wait,
    beforeSearch: hasMemory ? { id: getCurrentId(beforeSearch.id ?? '') } : beforeSearch,
  };
}

/** The recents with internal calls count as the recents, and stay as they are. */
const toTab = ({ tab }: Opening, wanted: InteractionsTab): InteractionsTab =>
  wanted === 'Recent' && isRecentTab(tab) ? tab : wanted;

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
  return showSomebody({ ...closed, open: beforeSearch.id, wait: null });
}

const begin = (state: Opening, tab: InteractionsTab, open: string): Opening => ({
  ...state,
  tab: toTab(state, tab),
  open,
  beforeSearch: null,
  wait: null,
});

const showSomebody = (state: Opening): Opening =>
  state.open === null ? { ...state, wait: firstRow } : state;

/** Returns undefined as long as nobody opens, and null if the list has nobody to open. */
function findAwaited(
  { tab, open, client, wait }: Opening,
  interactions: readonly Interaction[],
): string | null | undefined {
  if (!wait || wait.for === 'entry') return undefined;
  const found = client && isRecentTab(tab) && findClient(interactions, client.number, open);
  if (found) return found.id;
  return wait.for === 'client' ? undefined : (interactions[0]?.id ?? null);
}

/** Several entries may have the number. */
function findClient(
  interactions: readonly Interaction[],
  number: string,
  open: string | null,
): Interaction | undefined {
  const withNumber = interactions.filter(matchesConnectedNumbers([number]));
  return withNumber.find(({ id }) => id === open) ?? withNumber[0];
}

/**
 * Returns the talk with a client that the active call is, unless that is only on hold. A campaign call
 * whose client has left the others belongs to them again when the agent writes it up.
 */
export function readTalk(call: WebphoneCall): Talk | null {
  const isWrittenUp = WebphoneCampaignCallUtils.isCampaignCallWrapUp(call) && !!call.successor;
  return isWrittenUp || (isWithClient(call) && !call.isHold) ? nameClient(call) : null;
}

/**
 * Returns the call with a client that goes on, also on hold or in its wrap-up. Of several, it is the
 * one in which the agent is.
 */
export function findGoingCall(
  calls: readonly WebphoneCall[],
  active: WebphoneCall | undefined,
): WebphoneCall | undefined {
  const withClients = calls.filter(
    (call) => isWithClient(call) || WebphoneCampaignCallUtils.isCampaignCallWrapUp(call),
  );
  const own = [active?.callid, active?.parentReferenceId];
  return (
    withClients.find(({ callid }) => own.includes(callid)) ??
    withClients.find((call) => !call.isHold) ??
    withClients[0]
  );
}

export function nameClient(call: WebphoneCall): Talk | null {
  const number = findOtherSide(call)?.number;
  return number ? { callid: call.callid, number } : null;
}

export const isSameTalk = (talk: Talk, other: Talk | null): boolean =>
  talk.callid === other?.callid && talk.number === other.number;

const isWithClient = (call: WebphoneCall): boolean =>
  isClientConversation(call) && !isCallIdle(call) && !isConsultativeCall(call);
