import { normalizePhone } from '@core/utils/phone-utils.model';
import { isClientNumber } from './client-number.model';
import type { Interaction, LastRequest } from './interaction.model';

// The page makes an entry of its own for a number that has none, until the backend's arrives.

const syntheticPrefix = 'synthetic';

/** The digits of a synthetic entry's number lead to it like those of a channel. */
export function createSyntheticInteraction(number: string): Interaction {
  const id = `${syntheticPrefix}_${normalizePhone(number)}`;
  return {
    id,
    created: new Date(),
    channels: [{ channelId: id, active: false, phone: number }],
    isAutomatic: true,
  };
}

export function isSyntheticInteraction(id: string): boolean {
  return id.startsWith(syntheticPrefix);
}

export function getSyntheticInteractionPhone(id: string): string {
  if (isSyntheticInteraction(id)) return id.slice(syntheticPrefix.length + 1);
  throw new Error(`getSyntheticInteractionPhone: interaction ${id} is not synthetic`);
}

/** The phone may lack the country prefix of the synthetic entry's number. */
export function isSyntheticInteractionFor(id: string, phone: string): boolean {
  if (!isSyntheticInteraction(id)) return false;
  const digits = normalizePhone(phone, { omitPlus: true });
  const syntheticDigits = normalizePhone(getSyntheticInteractionPhone(id), { omitPlus: true });
  return isClientNumber(digits) ? syntheticDigits.endsWith(digits) : syntheticDigits === digits;
}

/** The synthetic entry that gives way to this one, and what comes of both. */
export function resolveSyntheticInteraction(
  interaction: Interaction,
  findSynthetic: (phone: string) => Interaction | undefined,
): { synthetic: Interaction; resolved: Interaction } | undefined {
  if (isSyntheticInteraction(interaction.id)) return undefined;
  for (const { phone } of interaction.channels ?? []) {
    const synthetic = phone && findSynthetic(phone);
    if (!synthetic) continue;
    const resolved = succeedInteraction({ ...synthetic, ...interaction }, synthetic);
    return { synthetic, resolved };
  }
  return undefined;
}

/**
 * Gives an entry what the one that it replaces hands on: the unsent message, and the last request
 * where that is newer.
 */
export function succeedInteraction(successor: Interaction, replaced: Interaction): Interaction {
  const isNewer = Number(replaced.lastRequestTime ?? 0) > Number(successor.lastRequestTime ?? 0);
  const [older, newer] = isNewer ? [successor, replaced] : [replaced, successor];
  return {
    ...successor,
    ...pickLastRequest(newer),
    recentAgents: { ...older.recentAgents, ...newer.recentAgents },
    draft: successor.draft ?? replaced.draft,
  };
}

const lastRequestFields = Object.keys({
  requestGuid: true,
  lastRequestType: true,
  lastRequestDirection: true,
  lastRequestTime: true,
  lastCallState: true,
  lastCallRealtimeStatus: true,
  lastMessageText: true,
  lastMessageAttachmentType: true,
  lastMessageAttachmentCount: true,
  lastMessageAttachmentName: true,
  isLastRequestRead: true,
  lastInteractedNumber: true,
  businessNumber: true,
  campaign: true,
  systemDispositionId: true,
  unanswered: true,
  accessedByCurrentUser: true,
  hasConnectedUsers: true,
  isVoicemail: true,
  isInternal: true,
  isWidget: true,
  widgetAddress: true,
  recentAgents: true,
  toldAt: true,
} satisfies Record<keyof LastRequest, true>) as (keyof LastRequest)[];

export function pickLastRequest(interaction: Interaction): LastRequest {
  return Object.fromEntries(lastRequestFields.map((field) => [field, interaction[field]]));
}
