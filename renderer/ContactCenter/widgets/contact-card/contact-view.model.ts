import {
  getInteractionDisplayName,
  isColleagueInteraction,
  isPhoneChannel,
} from '@data/interactions/interaction-rules.model';
import type {
  ExternalContact,
  Interaction,
  InteractionChannel,
} from '@data/interactions/interaction.model';
import { hasInternationalLength, isSamePhone } from '@core/utils/phone-utils.model';

export type ContactName = { firstName: string; lastName: string };

/** What the contact card shows of the selected client or colleague. */
export type ContactView = ContactName & {
  id: string;
  avatar: string;
  displayName: string;
  channels: readonly InteractionChannel[];
  email: string;
  /** Undefined for colleagues and for clients without an e-mail address. */
  emailChannelId?: string;
  extension: string;
  role?: string;
  roleName?: string;
  isLegacy?: boolean;
  comment: string;
  hasExternalContacts?: boolean;
  externalContacts?: readonly ExternalContact[];
};

/** For a colleague, first add the fields of their `User` with `mergeUserIntoInteraction`. */
export function toContactView(interaction: Interaction): ContactView {
  const { channels = [], hasExternalContacts, externalContacts } = interaction;
  const emailChannel = isColleagueInteraction(interaction)
    ? { email: interaction.email }
    : channels.find(({ email }) => email);
  return {
    id: interaction.id,
    avatar: interaction.avatar ?? '',
    firstName: interaction.first_name ?? '',
    lastName: interaction.last_name ?? '',
    displayName: getInteractionDisplayName(interaction),
    channels,
    email: emailChannel?.email ?? '',
    emailChannelId: emailChannel?.channelId,
    extension: interaction.extension ?? '',
    role: interaction.role,
    roleName: interaction.roleName,
    isLegacy: interaction.is_legacy,
    comment: interaction.comment ?? '',
    hasExternalContacts,
    externalContacts,
  };
}

/**
 * Returns an error message if the typed number is invalid or the client already has it, otherwise
 * null. `editedChannelId` is undefined for a new number.
 */
export function findNumberError(
  typedPhone: string,
  channels: readonly InteractionChannel[],
  editedChannelId?: string,
): string | null {
  if (!hasInternationalLength(typedPhone)) return 'Number must contain 11 to 15 digits';
  const isDuplicate = channels
    .filter(isPhoneChannel)
    .filter(({ channelId }) => channelId !== editedChannelId)
    .some(({ phone }) => isSamePhone(phone, typedPhone, { omitPlus: true }));
  if (!isDuplicate) return null;
  return editedChannelId ? 'Number already exists' : 'Number is already added';
}
