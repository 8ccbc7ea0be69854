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

/** Whether the newest calls and messages are at the top, and older ones are loaded in pages. */
export function isSortedByTime(tab: InteractionsTab): boolean {
  return isRecentTab(tab) || tab === 'Unanswered';
}

export function tabUpdateModeKey(tab: InteractionsTab): string {
  return `interactions.${tab}.update.mode`;
}

type Filter = (interaction: Interaction) => boolean;

/**
 * Returns a function that checks whether a client or colleague belongs on the tab. Creating this
 * function is slow, so reuse the function for the whole list.
 */
export function filterInteractionByTab(
  tab: InteractionsTab,
  context: InteractionsFilterContext,
): Filter {
  const isOnTab = createTabFilter(tab, context);
  return (interaction) => interaction.userGuid !== context.currentUserGuid && isOnTab(interaction);
}

function createTabFilter(tab: InteractionsTab, context: InteractionsFilterContext): Filter {
  switch (tab) {
    case 'Recent': {
      const isRecent = createRecentFilter(context);
      return (interaction) =>
        isUnsentMessage(interaction) ||
        (!isColleagueInteraction(interaction) && isRecent(interaction));
    }
    case 'RecentWithInternal': {
      const isRecent = createRecentFilter(context);
      return (interaction) => isUnsentMessage(interaction) || isRecent(interaction);
    }
    case 'Clients':
      return isSavedClient;
    case 'Colleagues':
    case 'Internal':
      return isColleagueInteraction;
    case 'Unanswered': {
      const isUnanswered = createUnansweredFilter(context.periodInDays);
      const isNewerThanUpdate = createNewerThanUpdateFilter(context.manualUpdate);
      return (interaction) => isUnanswered(interaction) && !isNewerThanUpdate(interaction);
    }
  }
}

/**
 * Whether the interaction is an unsent message to a number without a contact. The recent tabs
 * always show these interactions.
 */
function isUnsentMessage(interaction: Interaction): boolean {
  const hasDraftWithoutContact = !!interaction.draft && isSyntheticInteraction(interaction.id);
  return isNewMessageInteraction(interaction) || hasDraftWithoutContact;
}

function isSavedClient(interaction: Interaction): boolean {
  return (
    !isColleagueInteraction(interaction) &&
    !interaction.isAutomatic &&
    !isNewMessageInteraction(interaction)
  );
}

/** Selects everyone who recently communicated with the user or is on a call with the user. */
function createRecentFilter({
  currentUserGuid,
  activeClientsPhones = [],
  periodInDays,
}: InteractionsFilterContext): Filter {
  const isConnected = matchesConnectedNumbers(activeClientsPhones);
  const isInPeriod = createLaterTimeFilter(getPeriodStart(periodInDays));
  return (interaction) => {
    if (!hasLastRequest(interaction)) return false;
    const lastContactTime = interaction.recentAgents?.[currentUserGuid];
    return isInPeriod(lastContactTime) || isConnected(interaction);
  };
}

/**
 * In manual mode, the Unanswered tab hides new calls and messages until the user refreshes the tab.
 * Returns a function that checks whether a client or colleague is hidden for this reason.
 */
export function filterHiddenUntilRefresh({
  currentUserGuid,
  periodInDays,
  manualUpdate,
}: InteractionsFilterContext): Filter {
  const isUnanswered = createUnansweredFilter(periodInDays);
  const isNewerThanUpdate = createNewerThanUpdateFilter(manualUpdate);
  return (interaction) =>
    interaction.userGuid !== currentUserGuid &&
    isNewerThanUpdate(interaction) &&
    isUnanswered(interaction);
}

function createUnansweredFilter(periodInDays: number): Filter {
  const periodStart = getPeriodStart(periodInDays);
  return (interaction) =>
    !!interaction.unanswered &&
    !!interaction.accessedByCurrentUser &&
    hasLastRequest(interaction) &&
    isAfter(interaction, periodStart);
}

function createNewerThanUpdateFilter({
  enabled,
  lastUpdate,
}: InteractionsFilterContext['manualUpdate']): Filter {
  if (!enabled || !lastUpdate) return () => false;
  const lastUpdateTime = Date.parse(lastUpdate);
  return (interaction) => isAfter(interaction, lastUpdateTime);
}

const getPeriodStart = (periodInDays: number): number => Date.now() - periodInDays * MS_IN_DAY;

const isAfter = ({ lastRequestTime }: Interaction, time: number): boolean =>
  !!lastRequestTime && lastRequestTime.getTime() > time;

/**
 * Returns a function that checks whether an ISO time is later than `time`. Compares UTC times as
 * text, because parsing every date in a long list is slow.
 */
function createLaterTimeFilter(time: number): (isoText?: string) => boolean {
  const limit = new Date(time).toISOString();
  return (text = '') => (text.endsWith('Z') ? text > limit : Date.parse(text) > time);
}

type Comparator = (a: Interaction, b: Interaction) => number;

export function compareInteractionsByTab(tab: InteractionsTab): Comparator {
  if (tab === 'Clients') return compareClients;
  if (tab === 'Colleagues') return compareColleagues;
  return isRecentTab(tab) ? compareNewMessageFirst : compareByActivity;
}

// Sorts people with the same name by id, so that they don't swap places after an update.

const compareClients: Comparator = (a, b) =>
  compareTexts(getClientSortKey(a), getClientSortKey(b)) || compareTexts(a.id, b.id);

const compareColleagues: Comparator = (a, b) =>
  compareTexts(a.last_name ?? '', b.last_name ?? '') ||
  compareTexts(a.first_name ?? '', b.first_name ?? '') ||
  compareTexts(a.id, b.id);

const compareNewMessageFirst: Comparator = (a, b) => {
  if (isNewMessageInteraction(a) !== isNewMessageInteraction(b)) {
    return isNewMessageInteraction(a) ? -1 : 1;
  }
  return compareByActivity(a, b);
};

/** Sorts by the time of the last call or message, newest first. */
const compareByActivity: Comparator = (a, b) =>
  (getActivityTime(b)?.getTime() ?? 0) - (getActivityTime(a)?.getTime() ?? 0);

/** Compares character codes, so upper-case letters come before lower-case ones. */
const compareTexts = (a: string, b: string) => (a < b ? -1 : Number(a > b));

// Caches the sort keys, because sorting compares each interaction many times.
const clientSortKeys = new WeakMap<Interaction, string>();

function getClientSortKey(interaction: Interaction): string {
  const cachedKey = clientSortKeys.get(interaction);
  if (cachedKey !== undefined) return cachedKey;
  const newKey = buildClientSortKey(interaction);
  clientSortKeys.set(interaction, newKey);
  return newKey;
}

/** Each sort key starts with one of these characters, so that the groups appear in this order. */
const SortGroup = { NewClient: '0', WithoutName: '1', WithoutLastName: '2', Others: '3' } as const;
/** Precedes all other characters, so that "Lee, Tom" comes before "Leeds, Ann". */
const NAME_SEPARATOR = '\0';

function buildClientSortKey(interaction: Interaction): string {
  if (isNewContactInteraction(interaction)) return SortGroup.NewClient;
  if (hasNoName(interaction)) {
    const phone = interaction.channels?.find(isPhoneChannel)?.phone ?? '';
    return SortGroup.WithoutName + phone;
  }
  const firstName = interaction.first_name?.toLowerCase() ?? '';
  const lastName = interaction.last_name?.toLowerCase();
  if (!lastName) return SortGroup.WithoutLastName + firstName;
  return SortGroup.Others + lastName + NAME_SEPARATOR + firstName;
}
