import { formatPhone } from '@core/utils/phone-utils.model';
import { getFullUserName } from '../users/user-rules.model';
import type { User } from '../users/user.model';
import type { Interaction, InteractionChannel } from './interaction.model';
import { createPhoneSearch } from './client-number.model';
import { isNewMessageId, isPlaceholderId } from './placeholder-interaction.model';

export function isColleagueInteraction({ userGuid }: Interaction): boolean {
  return !!userGuid;
}

export function hasNoName({ first_name, last_name }: Interaction): boolean {
  return !first_name && !last_name;
}

export function isPhoneChannel(
  channel: InteractionChannel,
): channel is InteractionChannel & { phone: string } {
  return !!channel.phone;
}

export function hasPhoneChannel({ channels }: Interaction): boolean {
  return !!channels?.some(isPhoneChannel);
}

export function getPhoneChannels({ channels = [] }: Interaction) {
  const phoneChannels = channels.filter(isPhoneChannel);
  if (!phoneChannels.length) throw new Error('no phones provided');
  return phoneChannels;
}

export function getInteractionPhones({ channels = [] }: Interaction): string[] {
  return channels.filter(isPhoneChannel).map(({ phone }) => phone);
}

/**
 * Returns the number that messages are sent to: the client's number that the user has chosen, or
 * else the first one. For a new message, returns the typed number.
 */
export function getMessageNumber({ draft, channels = [] }: Interaction): string {
  const phoneChannels = channels.filter(isPhoneChannel);
  const messageChannel = phoneChannels.find(({ active }) => active) ?? phoneChannels[0];
  return messageChannel?.phone ?? draft?.number ?? '';
}

/** Returns the time of the last call or message. If there is none, returns the creation time. */
export function getActivityTime({ lastRequestTime, created }: Interaction): Date | undefined {
  return lastRequestTime ?? created;
}

export function hasLastRequest({ lastRequestType }: Interaction): boolean {
  return !!lastRequestType;
}

export function isCallInProgress({ lastCallRealtimeStatus }: Interaction): boolean {
  return lastCallRealtimeStatus === 'Ongoing' || lastCallRealtimeStatus === 'Hold';
}

/**
 * Whether the last request is a voicemail for the user or the company. A voicemail that the user
 * left for a colleague doesn't count.
 */
export function isVoicemailInteraction(interaction: Interaction): boolean {
  const { isVoicemail, isInternal, lastRequestDirection } = interaction;
  return !!isVoicemail && (!isInternal || lastRequestDirection === 'Inbound');
}

/**
 * Returns a function that checks whether a client or colleague is on a call with the user.
 * `numbers` are the phone numbers on the user's calls. Creating this function is slow, so reuse the
 * function for the whole list.
 */
export function matchesConnectedNumbers(
  numbers: readonly string[],
): (interaction: Interaction) => boolean {
  if (!numbers.length) return () => false;
  const connectedNumbers = new Set(numbers);
  const hasConnectedPhone = createPhoneSearch(numbers);
  return (interaction) => {
    const isColleagueOnCall = isColleagueInteraction(interaction) && isCallInProgress(interaction);
    if (!isColleagueOnCall) return hasConnectedPhone(interaction.channels);
    return !!interaction.extension && connectedNumbers.has(interaction.extension);
  };
}

/** Adds the fields of `user`, so that lists can show the colleague and search for their name. */
export function mergeUserIntoInteraction(interaction: Interaction, user: User): Interaction {
  return {
    ...interaction,
    ...user,
    id: interaction.id,
    displayName: getFullUserName(user),
    avatar: user.avatars?.default_url,
    channels: user.phones?.map((phone) => ({ phone })),
  };
}

export function getInteractionDisplayName(interaction: Interaction, withPhone = true): string {
  if (isPlaceholderId(interaction.id)) {
    return isNewMessageId(interaction.id) ? 'Send a new message...' : 'Adding a new client';
  }
  if (interaction.hasExternalContacts && interaction.externalName) return interaction.externalName;
  const hasName = !hasNoName(interaction);
  if (hasName) return getFullUserName(interaction);
  if (interaction.isWidget) return interaction.widgetAddress || 'Site visitor';
  const phone = withPhone ? interaction.channels?.[0]?.phone : undefined;
  return phone ? formatPhone(phone) : '';
}
