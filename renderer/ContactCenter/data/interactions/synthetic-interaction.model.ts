import { isClientAddress, normalizeAddress, toAddressKey } from './client-number.model';
import type { Interaction } from './interaction.model';
import { isNewerRequest, pickLastRequest } from './last-request.model';

// The application creates a synthetic interaction for a phone number without a contact. Once the
// backend has created a contact for the number, the contact replaces the synthetic interaction.

const syntheticPrefix = 'synthetic';

/** The id contains the phone number, so that `getSyntheticInteractionPhone` can read it. */
export function createSyntheticInteraction(number: string): Interaction {
  const id = `${syntheticPrefix}_${normalizeAddress(number)}`;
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

/** Whether the interaction was created for this number. `phone` may lack country and area codes. */
export function isSyntheticInteractionFor(id: string, phone: string): boolean {
  if (!isSyntheticInteraction(id)) return false;
  const phoneKey = toAddressKey(phone);
  const syntheticPhoneKey = toAddressKey(getSyntheticInteractionPhone(id));
  const isShortNumber = !isClientAddress(phone);
  if (isShortNumber) return syntheticPhoneKey === phoneKey;
  const isSameWithoutPrefix = syntheticPhoneKey.endsWith(phoneKey);
  return isSameWithoutPrefix;
}

/** `synthetic` is the outdated interaction, and `resolved` is its replacement. */
export type SyntheticReplacement = { synthetic: Interaction; resolved: Interaction };

/**
 * Finds a synthetic or automatic interaction with the same number as `interaction`, and merges the
 * two into `resolved`.
 */
export function resolveSyntheticInteraction(
  interaction: Interaction,
  findReplaceable: (phone: string) => Interaction | undefined,
): SyntheticReplacement | undefined {
  if (isSyntheticInteraction(interaction.id)) return undefined;
  for (const { phone } of interaction.channels ?? []) {
    const synthetic = phone && findReplaceable(phone);
    if (!synthetic) continue;
    const successor = { ...synthetic, ...interaction };
    const resolved = mergeIntoSuccessor(synthetic, successor);
    return { synthetic, resolved };
  }
  return undefined;
}

/**
 * Returns a copy of `successor`. If the last call or message of `replaced` is newer, the copy
 * contains this call or message.
 */
export function mergeIntoSuccessor(replaced: Interaction, successor: Interaction): Interaction {
  const isReplacedNewer = isNewerRequest(replaced, successor);
  const newerInteraction = isReplacedNewer ? replaced : successor;
  const olderInteraction = isReplacedNewer ? successor : replaced;
  return {
    ...successor,
    ...pickLastRequest(newerInteraction),
    recentAgents: { ...olderInteraction.recentAgents, ...newerInteraction.recentAgents },
  };
}
