/*
 * Defines the fixed options of the report filters and converts between stored values and dropdown
 * items. Option ids are the values that reports use, except that one call option stands for three
 * results, which toResultChoices merges and toResults expands. The other functions turn business
 * numbers and campaigns into items with a main and a secondary text. All of them return new arrays
 * or objects and leave their input alone.
 */
import { includes, unique } from '@core/utils/array-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { formatPhone } from '@core/utils/phone-utils.model';
import type { BusinessNumber } from '@data/business-numbers/business-number.model';
import type { ArchivedCampaign, Campaign } from '@data/campaigns/campaign.model';
import type {
  CommunicationRequestState,
  RequestOrigin,
} from '@data/communications/communication-request.model';
import type { MessageType } from '@data/reports/preferences/report-preferences.model';
import type { PlainFilterItem } from '@ui-kit/filters/plain-filter.model';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { DateTime } from 'luxon';

/**
 * Narrows the id of an item to known values, so a misspelled id in the lists below fails to
 * compile.
 */
type Choice<Id extends string> = PlainFilterItem & { id: Id };

export const callDirections: readonly Choice<RequestOrigin>[] = [
  { id: 'inbound', value: 'Inbound' },
  { id: 'outbound', value: 'Regular outbound' },
  { id: 'outcamp', value: 'Campaign outbound' },
  { id: 'internal', value: 'Internal' },
];
export const messageDirections: readonly Choice<RequestOrigin>[] = [
  { id: 'inbound', value: 'Inbound' },
  { id: 'outbound', value: 'Outbound' },
];
export const messageTypes: readonly Choice<MessageType>[] = [
  { id: 'MMS', value: 'MMS' },
  { id: 'SMS', value: 'SMS' },
];
export const callResults: readonly Choice<CommunicationRequestState>[] = [
  { id: 'connected', value: 'Connected' },
  { id: 'noAnswer', value: 'Didn’t connect' },
  { id: 'dropped', value: 'Dropped' },
];

/**
 * Drops ids that are not among the choices, because stored preferences can contain outdated ids.
 */
export const keepChoices = <Id extends string>(
  ids: readonly string[],
  choices: readonly Choice<Id>[],
): Id[] => {
  const choiceIds = choices.map(({ id }) => id);
  // Keeps the order of the ids, not of the choices, and keeps duplicates. With the message types,
  // "SMS", "fax", "MMS" becomes "SMS", "MMS".
  return ids.filter((id) => includes(choiceIds, id));
};

/** The call results that are combined in the option "Didn’t connect". */
const unconnectedResults: CommunicationRequestState[] = ['missed', 'noAnswer', 'voiceMail'];

/**
 * Several results can map to "noAnswer", so duplicates are removed after the mapping. "dropped",
 * "missed", "noAnswer" becomes "dropped", "noAnswer".
 */
export const toResultChoices = (results: readonly CommunicationRequestState[]): string[] =>
  unique(results.map((result) => (unconnectedResults.includes(result) ? 'noAnswer' : result)));

/**
 * Takes option ids, not results: "missed" alone gives an empty list, because it isn't an option.
 * Unknown ids are dropped before "noAnswer" is expanded.
 */
export const toResults = (choices: readonly string[]): CommunicationRequestState[] =>
  keepChoices(choices, callResults).flatMap((result) =>
    result === 'noAnswer' ? unconnectedResults : result,
  );

/**
 * The raw number serves as the id, and the formatted one is for display.
 */
export const toNumberItem = ({ number, label }: BusinessNumber): PlainFilterItem => ({
  id: number,
  value: { main: label, sub: formatPhone(number) },
});

/**
 * Builds a comparator that is negative when the left date is later, which puts that item first. A
 * missing date counts as the start of 1970, or 0, so such items follow those with later dates and
 * keep their order among themselves.
 */
const newestFirst =
  <Item>(getDate: (item: Item) => IsoText | undefined) =>
  (left: Item, right: Item) =>
    Date.parse(getDate(right) ?? '1970') - Date.parse(getDate(left) ?? '1970');

/** Returns existing campaigns first and deleted ones last, both sorted from newest to oldest. */
export function toCampaignItems(
  campaigns: readonly Campaign[],
  archivedCampaigns: readonly ArchivedCampaign[],
): PlainFilterItem[] {
  // Creates a single date format for all campaigns. A company may have thousands of campaigns, and
  // creating a format for each would be slow.
  const timeZone = DateTime.now().zoneName;
  // The zone is passed explicitly, so the days follow Luxon's default zone even if that differs
  // from the system's.
  const dateFormat = new Intl.DateTimeFormat('en-US', { dateStyle: 'medium', timeZone });
  const formatDay = (date: IsoText) => dateFormat.format(Date.parse(date));
  // Sorting makes a copy, because the arrays belong to the caller. A missing description becomes
  // an empty text before it is escaped for the tooltip.
  const existingItems = campaigns
    .toSorted(newestFirst(({ created }) => created))
    .map(({ id, name, created, generalSettings }) => ({
      id,
      value: { main: name, sub: `Created ${formatDay(created)}` },
      tooltip: { title: name, body: escapeHtml(generalSettings.description ?? '') },
    }));
  // An empty name gets the fallback too, not just a missing one. Without a date, the secondary
  // text stays empty, so no 1970 date is shown.
  const deletedItems = archivedCampaigns
    .toSorted(newestFirst(({ whenArchived }) => whenArchived))
    .map(({ id, name, whenArchived }) => ({
      id,
      value: {
        main: name || 'Deleted campaign',
        sub: whenArchived ? `Deleted ${formatDay(whenArchived)}` : '',
      },
      deleted: true,
    }));
  return [...existingItems, ...deletedItems];
}
