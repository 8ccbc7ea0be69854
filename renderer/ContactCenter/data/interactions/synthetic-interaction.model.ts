import { isClientAddress, normalizeAddress, toAddressKey } from './client-number.model';
import type { Interaction } from './interaction.model';
import { isNewerRequest, pickLastRequest } from './last-request.model';

// A synthetic interaction stands for a number without a contact until the backend has created one.

const syntheticPrefix = 'synthetic';

/** The number is part of the id, so the interaction can be found by it. */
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

/** Whether the interaction stands for the phone, which may lack the country prefix. */
export function isSyntheticInteractionFor(id: string, phone: string): boolean {
  if (!isSyntheticInteraction(id)) return false;
  const key = toAddressKey(phone);
  const syntheticKey = toAddressKey(getSyntheticInteractionPhone(id));
  return isClientAddress(phone) ? syntheticKey.endsWith(key) : syntheticKey === key;
}

/** Returns the interaction that this one replaces, and the result of merging both. */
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

/** Returns the successor with the newer of both last requests. */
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
