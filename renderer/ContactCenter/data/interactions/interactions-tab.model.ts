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
  /** Clients with whom the user communicated lately. */
  'Recent',
  'Internal',
  'RecentWithInternal',
  'Clients',
  'Colleagues',
  'Unanswered',
] as const;
export type InteractionsTab = (typeof interactionsTabs)[number];

/** Whether new unanswered interactions are shown at once, or only after a refresh. */
export type TabUpdateMode = 'auto' | 'manual';

/** Query keys that open the agent workplace on a tab and an interaction. */
export const INTERACTION_TAB_QUERY_KEY = 'interactionTab';
export const INTERACTION_ID_QUERY_KEY = 'interactionId';

export type InteractionsFilterContext = {
  currentUserGuid: string;
  /** The numbers of all parties on the softphone. */
  activeClientsPhones?: readonly string[];
  /** How long a request counts as recent. */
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

/** The key under which a tab's update mode is stored. */
export function tabUpdateModeKey(tab: InteractionsTab): string {
  return `interactions.${tab}.update.mode`;
}

type Filter = (interaction: Interaction) => boolean;

/** Returns the filter of a tab, to be used for many interactions. */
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

  /** A number without a contact is on no other list, so its unsent message would not be found. */
  const isBegunMessage: Filter = (interaction) =>
    isNewMessageInteraction(interaction) ||
    (!!interaction.draft && isSyntheticInteraction(interaction.id));
  const isUnanswered = filterUnanswered(periodInDays);
  const cameAfterUpdate = filterNewerThanUpdate(manualUpdate);

  const filters: Record<InteractionsTab, Filter> = {
    Recent: (interaction) =>
      isBegunMessage(interaction) ||
      (!isColleagueInteraction(interaction) && isRecent(interaction)),
    RecentWithInternal: (interaction) => isBegunMessage(interaction) || isRecent(interaction),
    Clients: (interaction) =>
      !isColleagueInteraction(interaction) &&
      !interaction.isAutomatic &&
      !isNewMessageInteraction(interaction),
    Colleagues: isColleagueInteraction,
    Internal: isColleagueInteraction,
    Unanswered: (interaction) => isUnanswered(interaction) && !cameAfterUpdate(interaction),
  };
  const isOnTab = filters[tab];

  return (interaction) => interaction.userGuid !== currentUserGuid && isOnTab(interaction);
}

/** Returns the filter for what the Unanswered tab holds back until the user refreshes it. */
export function filterHeldBack({
  currentUserGuid,
  periodInDays,
  manualUpdate,
}: InteractionsFilterContext): Filter {
  const isUnanswered = filterUnanswered(periodInDays);
  const cameAfterUpdate = filterNewerThanUpdate(manualUpdate);
  return (interaction) =>
    interaction.userGuid !== currentUserGuid &&
    cameAfterUpdate(interaction) &&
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

/** Compares times in UTC as texts, since parsing dates is slow in a long list. */
function createLaterThan(time: number): (isoText?: string) => boolean {
  const limit = new Date(time).toISOString();
  return (text = '') => (text.endsWith('Z') ? text > limit : Date.parse(text) > time);
}

type Comparator = (a: Interaction, b: Interaction) => number;

export function compareInteractionsByTab(tab: InteractionsTab): Comparator {
  // People of one name keep their places, whichever of them changes.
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

/** Newest first. */
const compareByActivity: Comparator = (a, b) =>
  (getActivityTime(b)?.getTime() ?? 0) - (getActivityTime(a)?.getTime() ?? 0);

/** Compares by character code. */
const compareTexts = (a: string, b: string) => (a < b ? -1 : Number(a > b));

// Sorting asks for a key many times, and most entries are the same objects the next time.
const clientSortKeys = new WeakMap<Interaction, string>();

function clientSortKey(interaction: Interaction): string {
  let key = clientSortKeys.get(interaction);
  if (key === undefined) {
    key = buildClientSortKey(interaction);
    clientSortKeys.set(interaction, key);
  }
  return key;
}

/** Sorts the new client first, then clients without a name, without a last name, and the others. */
function buildClientSortKey(interaction: Interaction): string {
  if (isNewContactInteraction(interaction)) return '0';
  if (hasNoName(interaction)) return `1${interaction.channels?.find(isPhoneChannel)?.phone ?? ''}`;
  const firstName = interaction.first_name?.toLowerCase() ?? '';
  const lastName = interaction.last_name?.toLowerCase();
  return lastName ? `3${lastName}\0${firstName}` : `2${firstName}`;
}
