import type { IsoText } from '@core/utils/iso-text.model';
import type { Interaction, InteractionChannel, InteractionDraft } from './interaction.model';
import { isSyntheticInteractionFor } from './synthetic-interaction.model';

/** The part of the local storage that drafts and channel choices need. */
export type InteractionStorage = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;

export type StoredInteractionDraft = {
  /** The id of the interaction. */
  id: string;
  message: string;
  date: IsoText;
  /** Empty if no number was chosen. */
  clientNumber: string;
};

/** Returns the stored draft. Removes it if it is broken or empty. */
export function readInteractionDraft(
  id: string,
  userGuid: string,
  storage: InteractionStorage,
): StoredInteractionDraft | undefined {
  const text = storage.getItem(draftKey(id, userGuid));
  if (text === null) return undefined;
  const draft = parseDraft(text);
  if (draft?.id === id && (draft.message || draft.clientNumber) && Date.parse(draft.date)) {
    return draft;
  }
  removeInteractionDraft(id, userGuid, storage);
  return undefined;
}

export function writeInteractionDraft(
  draft: StoredInteractionDraft,
  userGuid: string,
  storage: InteractionStorage,
): void {
  storage.setItem(draftKey(draft.id, userGuid), JSON.stringify(draft));
}

export function removeInteractionDraft(
  id: string,
  userGuid: string,
  storage: InteractionStorage,
): void {
  storage.removeItem(draftKey(id, userGuid));
}

export function toInteractionDraft(
  draft: StoredInteractionDraft | undefined,
): InteractionDraft | undefined {
  return (
    draft && {
      message: draft.message,
      date: new Date(draft.date),
      number: draft.clientNumber,
    }
  );
}

/** Returns undefined for a missing or broken text. */
export function parseInteractionDraft(text: string | null): InteractionDraft | undefined {
  return toInteractionDraft((text !== null && parseDraft(text)) || undefined);
}

/** The key under which the id of the channel for messages is stored. */
export function activeChannelStorageKey(id: string): string {
  return `interaction-message-channel-${id}`;
}

/**
 * Marks the channel that the user chose for messages, or else the first one. The choice of a channel
 * that is gone is forgotten, but a cached client may just lack it until the changes since then come.
 */
export function applyActiveChannel(
  interaction: Interaction,
  storage: InteractionStorage,
  { isCached = false } = {},
): Interaction {
  const { channels } = interaction;
  if (!channels) return interaction;
  const key = activeChannelStorageKey(interaction.id);
  const storedId = storage.getItem(key);
  const chosen = storedId ? findChannel(channels, storedId) : -1;
  if (chosen < 0 && storedId !== null && !isCached) storage.removeItem(key);
  const activeIndex = Math.max(0, chosen);
  // An unchanged interaction has to stay the same object, or subscribers would be notified.
  if (channels.every(({ active }, index) => active === (index === activeIndex))) return interaction;
  return {
    ...interaction,
    channels: channels.map((channel, index) => ({ ...channel, active: index === activeIndex })),
  };
}

/** A number may have been chosen before its contact was known. */
const findChannel = (channels: readonly InteractionChannel[], id: string): number =>
  channels.findIndex(
    ({ channelId, phone }) => channelId === id || (!!phone && isSyntheticInteractionFor(id, phone)),
  );

/** The key under which the unsent message to an interaction is stored. */
export function draftKey(id: string, userGuid: string): string {
  return `${userGuid}-interaction-draft-${id}`;
}

function parseDraft(text: string): StoredInteractionDraft | null {
  try {
    return JSON.parse(text) as StoredInteractionDraft | null;
  } catch (error) {
    console.error('[GetInteractionDraft]:', error);
    return null;
  }
}
