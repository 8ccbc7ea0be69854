import { isClientAddress, normalizeAddress, toAddressKey } from './client-number.model';
import type { Interaction } from './interaction.model';
import { isNewerRequest, pickLastRequest } from './last-request.model';

// The page makes an entry of its own for a number that has none, until the backend's arrives.

const syntheticPrefix = 'synthetic';

/** The digits of a synthetic entry's number lead to it like those of a channel. */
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

/** The phone may lack the country prefix of the synthetic entry's number. */
export function isSyntheticInteractionFor(id: string, phone: string): boolean {
  if (!isSyntheticInteraction(id)) return false;
  const key = toAddressKey(phone);
  const syntheticKey = toAddressKey(getSyntheticInteractionPhone(id));
  return isClientAddress(phone) ? syntheticKey.endsWith(key) : syntheticKey === key;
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

/** Gives an entry the last request of the one that it replaces, where that is newer. */
export function succeedInteraction(successor: Interaction, replaced: Interaction): Interaction {
  const [older, newer] = isNewerRequest(replaced, successor)
    ? [successor, replaced]
    : [replaced, successor];
  return {
    ...successor,
    ...pickLastRequest(newer),
    recentAgents: { ...older.recentAgents, ...newer.recentAgents },
  };
}
