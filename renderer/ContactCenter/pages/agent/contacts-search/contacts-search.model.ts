import { getInteractionDisplayName } from '@data/interactions/interaction-rules.model';
import type { Interaction, InteractionChannel } from '@data/interactions/interaction.model';
import { isNewMessageInteraction } from '@data/interactions/placeholder-interaction.model';
import { createSyntheticInteraction } from '@data/interactions/synthetic-interaction.model';
import { getFullUserName } from '@data/users/user-rules.model';
import type { User } from '@data/users/user.model';
import { hasInternationalLength, normalizePhone } from '@core/utils/phone-utils.model';

export const toSearchText = (search: string): string => search.trim().toLowerCase();

/** Returns the digits of the text, or null if the text can't be part of a phone number. */
export function toSearchPhone(search: string): string | null {
  return /[a-z]/i.test(search) ? null : normalizePhone(search, { omitPlus: true }) || null;
}

/**
 * Returns a function that checks whether a client matches the search. The search text is prepared
 * only once, because there can be thousands of clients.
 */
export function matchesClientSearch(
  search: string,
  { withAutomatic = false } = {},
): (interaction: Interaction) => boolean {
  const text = toSearchText(search);
  const phone = toSearchPhone(search);
  return (interaction) => {
    if (interaction.userGuid || interaction.is_deleted) return false;
    if (interaction.isAutomatic && !withAutomatic) return false;
    if (isNewMessageInteraction(interaction)) return false;
    const { names, phones } = getSearchableTexts(interaction);
    return names.includes(text) || (phone !== null && phones.includes(phone));
  };
}

type SearchableTexts = { names: string; phones: string };

// Cached, because a long list is searched again for every new text, but few of its entries change.
const searchableTexts = new WeakMap<Interaction, SearchableTexts>();

function getSearchableTexts(interaction: Interaction): SearchableTexts {
  const cachedTexts = searchableTexts.get(interaction);
  if (cachedTexts) return cachedTexts;
  const { channels = [] } = interaction;
  const names = [getInteractionDisplayName(interaction), ...channels.map(({ email }) => email)];
  const phones = channels.map(({ phone }) => phone);
  const texts = { names: names.join('\n').toLowerCase(), phones: phones.join('\n') };
  searchableTexts.set(interaction, texts);
  return texts;
}

export function matchesColleagueSearch(
  search: string,
  currentUserGuid: string | undefined,
): (user: User) => boolean {
  const text = toSearchText(search);
  const phone = toSearchPhone(search);
  return (user) => {
    if (user.is_deleted || user.userGuid === currentUserGuid) return false;
    const names = [getFullUserName(user), user.email, user.login];
    const hasPhone = phone !== null && user.phones.some((number) => number.includes(phone));
    return hasPhone || names.some((name) => name?.toLowerCase().includes(text));
  };
}

export const ColleagueSearchMapper = {
  MapFromUser(user: User): Interaction {
    const { userGuid, first_name, last_name, email, login, phones, avatars, created_at } = user;
    const emails = email === login ? [email] : [email, login];
    const channels: InteractionChannel[] = [
      ...phones.map((phone) => ({ phone })),
      ...emails.filter(Boolean).map((address) => ({ email: address })),
    ];
    return {
      id: userGuid,
      userGuid,
      first_name,
      last_name,
      avatar: avatars?.default_url,
      created: new Date(created_at),
      channels: channels.map((channel) => ({ ...channel, active: true, channelId: '' })),
    };
  },
} as const;

/** Returns the digits of a complete phone number, or null if the text isn't one. */
export function toFullNumber(search: string): string | null {
  const digits = toSearchPhone(search);
  return digits && /^\d{10,15}$/.test(digits) ? digits : null;
}

/**
 * Creates a search result for a phone number that has no contact. If the user calls the number, the
 * new entry in the list gets the id of this search result.
 */
export function createNumberResult(digits: string): Interaction {
  return createSyntheticInteraction(hasInternationalLength(digits) ? `+${digits}` : digits);
}

const MAX_ADDRESSES = 3;

export type FoundAddresses = { phones: string[]; hasMorePhones: boolean; emails: string[] };

/** Returns the contact's phone numbers and e-mail addresses that match the search. */
export function findAddresses({ channels = [] }: Interaction, search: string): FoundAddresses {
  const searchedText = toSearchText(search);
  const searchedPhone = toSearchPhone(search);
  const phones: string[] = [];
  const emails: string[] = [];
  for (const { phone, email } of channels) {
    if (phone && searchedPhone && phone.includes(searchedPhone)) phones.push(phone);
    if (email && searchedText && email.toLowerCase().includes(searchedText)) emails.push(email);
  }
  return {
    phones: phones.slice(0, MAX_ADDRESSES),
    hasMorePhones: phones.length > MAX_ADDRESSES,
    emails: emails.slice(0, MAX_ADDRESSES),
  };
}

// The dimensions of a result, in px
const MIN_HEIGHT = 64;
const LINE_HEIGHT = 20;
const PADDING = 8;
const GAP_BEFORE_EMAILS = 4;

/** Returns the height of a result in px. The name and each address take up one line. */
export function getResultHeight(interaction: Interaction, search: string): number {
  const { phones, hasMorePhones, emails } = findAddresses(interaction, search);
  const phoneLineCount = hasMorePhones ? phones.length + 1 : phones.length;
  const lineCount = 1 + phoneLineCount + emails.length;
  const gap = phones.length > 0 && emails.length > 0 ? GAP_BEFORE_EMAILS : 0;
  return Math.max(MIN_HEIGHT, 2 * PADDING + lineCount * LINE_HEIGHT + gap);
}
