import { MS_IN_DAY } from '@core/utils/time-units.model';
import type { IsoText } from '@core/utils/iso-text.model';
import {
  getActivityTime,
  hasLastRequest,
  hasNoName,
  isColleagueInteraction,
  isPhoneChannel,
  matchesConnectedNumbers,
} from './interaction-rules.model';
import type { Interaction } from './interaction.model';
import { isNewContactInteraction, isNewMessageInteraction } from './placeholder-interaction.model';
import { isSyntheticInteraction } from './synthetic-interaction.model';

export const interactionsTabs = [
  /** Clients the user communicated with recently. */
  'Recent',
  'Internal',
  'RecentWithInternal',
  'Clients',
  'Colleagues',
  'Unanswered',
] as const;
export type InteractionsTab = (typeof interactionsTabs)[number];

/** In manual mode, the Unanswered tab only shows new calls and messages after a refresh. */
export type TabUpdateMode = 'auto' | 'manual';

/** Query parameters that open the agent workplace with a specific tab and interaction. */
export const INTERACTION_TAB_QUERY_KEY = 'interactionTab';
export const INTERACTION_ID_QUERY_KEY = 'interactionId';

export type InteractionsFilterContext = {
  currentUserGuid: string;
  /** The phone numbers of the people who are on a call with the user. */
  activeClientsPhones?: readonly string[];
  /** How long a call or message counts as recent. */
  periodInDays: number;
  manualUpdate: {
    enabled: boolean;
    /** The time of the last refresh. */
    lastUpdate: IsoText | null;
  };
};

export function parseInteractionsTab(text: string | null): InteractionsTab | null {
  return interactionsTabs.find((tab) => tab === text) ?? null;
}

export function isRecentTab(tab: InteractionsTab): boolean {
  return tab === 'Recent' || tab === 'RecentWithInternal';
}

export function tabUpdateModeKey(tab: InteractionsTab): string {
  return `interactions.${tab}.update.mode`;
}

type Filter = (interaction: Interaction) => boolean;

/**
 * Returns a function that checks whether a client or colleague belongs on the tab. Reuse the
 * function for the whole list, because creating it is slow.
 */
export function filterInteractionByTab(
  tab: InteractionsTab,
  {
    currentUserGuid,
    activeClientsPhones = [],
    periodInDays,
    manualUpdate,
  }: InteractionsFilterContext,
): Filter {
  const isConnected = matchesConnectedNumbers(activeClientsPhones);
  const isInPeriod = createLaterThan(getPeriodStart(periodInDays));
  const isRecent: Filter = (interaction) =>
    hasLastRequest(interaction) &&
    (isInPeriod(interaction.recentAgents?.[currentUserGuid]) || isConnected(interaction));

  /** Includes unsent messages to numbers without a contact, because no other tab shows them. */
  const isUnsentMessage: Filter = (interaction) =>
    isNewMessageInteraction(interaction) ||
    (!!interaction.draft && isSyntheticInteraction(interaction.id));
  const isUnanswered = filterUnanswered(periodInDays);
  const isNewerThanUpdate = filterNewerThanUpdate(manualUpdate);

  const filters: Record<InteractionsTab, Filter> = {
    Recent: (interaction) =>
      isUnsentMessage(interaction) ||
      (!isColleagueInteraction(interaction) && isRecent(interaction)),
    RecentWithInternal: (interaction) => isUnsentMessage(interaction) || isRecent(interaction),
    Clients: (interaction) =>
      !isColleagueInteraction(interaction) &&
      !interaction.isAutomatic &&
      !isNewMessageInteraction(interaction),
    Colleagues: isColleagueInteraction,
    Internal: isColleagueInteraction,
    Unanswered: (interaction) => isUnanswered(interaction) && !isNewerThanUpdate(interaction),
  };
  const isOnTab = filters[tab];

  return (interaction) => interaction.userGuid !== currentUserGuid && isOnTab(interaction);
}

/**
 * In manual mode, the Unanswered tab hides new calls and messages until the user refreshes it.
 * Returns a function that checks whether an interaction is hidden for this reason.
 */
export function filterHiddenUntilRefresh({
  currentUserGuid,
  periodInDays,
  manualUpdate,
}: InteractionsFilterContext): Filter {
  const isUnanswered = filterUnanswered(periodInDays);
  const isNewerThanUpdate = filterNewerThanUpdate(manualUpdate);
  return (interaction) =>
    interaction.userGuid !== currentUserGuid &&
    isNewerThanUpdate(interaction) &&
    isUnanswered(interaction);
}

function filterUnanswered(periodInDays: number): Filter {
  const periodStart = getPeriodStart(periodInDays);
  return (interaction) =>
    !!interaction.unanswered &&
    !!interaction.accessedByCurrentUser &&
    hasLastRequest(interaction) &&
    isAfter(interaction, periodStart);
}

function filterNewerThanUpdate({
  enabled,
  lastUpdate,
}: InteractionsFilterContext['manualUpdate']): Filter {
  const updatedAt = enabled && lastUpdate ? Date.parse(lastUpdate) : Infinity;
  return (interaction) => isAfter(interaction, updatedAt);
}

const getPeriodStart = (periodInDays: number): number => Date.now() - periodInDays * MS_IN_DAY;

const isAfter = ({ lastRequestTime }: Interaction, time: number): boolean =>
  !!lastRequestTime && lastRequestTime.getTime() > time;

/**
 * Returns a function that checks whether an ISO time is later than `time`. Compares UTC times as
 * text, because parsing the dates of a long list is slow.
 */
function createLaterThan(time: number): (isoText?: string) => boolean {
  const limit = new Date(time).toISOString();
  return (text = '') => (text.endsWith('Z') ? text > limit : Date.parse(text) > time);
}

type Comparator = (a: Interaction, b: Interaction) => number;

export function compareInteractionsByTab(tab: InteractionsTab): Comparator {
  // Sorts clients with the same name by id. Otherwise they would swap places when one is updated.
  if (tab === 'Clients') {
    return (a, b) => compareTexts(clientSortKey(a), clientSortKey(b)) || compareTexts(a.id, b.id);
  }
  if (tab === 'Colleagues') {
    return (a, b) =>
      compareTexts(a.last_name ?? '', b.last_name ?? '') ||
      compareTexts(a.first_name ?? '', b.first_name ?? '') ||
      compareTexts(a.id, b.id);
  }
  if (!isRecentTab(tab)) return compareByActivity;
  return (a, b) =>
    Number(isNewMessageInteraction(b)) - Number(isNewMessageInteraction(a)) ||
    compareByActivity(a, b);
}

/** Sorts by the time of the last call or message, newest first. */
const compareByActivity: Comparator = (a, b) =>
  (getActivityTime(b)?.getTime() ?? 0) - (getActivityTime(a)?.getTime() ?? 0);

/** Compares character codes instead of using the alphabetical order of a language. */
const compareTexts = (a: string, b: string) => (a < b ? -1 : Number(a > b));

// Caches the sort keys, because sorting compares each interaction many times.
const clientSortKeys = new WeakMap<Interaction, string>();

function clientSortKey(interaction: Interaction): string {
  let key = clientSortKeys.get(interaction);
  if (key === undefined) {
    key = buildClientSortKey(interaction);
    clientSortKeys.set(interaction, key);
  }
  return key;
}

/**
 * The keys sort clients in this order: the client who is being added, clients without a name,
 * clients without a last name, and all other clients.
 */
function buildClientSortKey(interaction: Interaction): string {
  if (isNewContactInteraction(interaction)) return '0';
  if (hasNoName(interaction)) return `1${interaction.channels?.find(isPhoneChannel)?.phone ?? ''}`;
  const firstName = interaction.first_name?.toLowerCase() ?? '';
  const lastName = interaction.last_name?.toLowerCase();
  return lastName ? `3${lastName}\0${firstName}` : `2${firstName}`;
}
