import type { IsoText } from '@core/utils/iso-text.model';
import type { Interaction, InteractionChannel, InteractionDraft } from './interaction.model';
import { isSyntheticInteractionFor } from './synthetic-interaction.model';

/** Only the `Storage` methods that this file uses, so that tests can pass a simple object. */
export type InteractionStorage = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;

export type StoredInteractionDraft = {
  id: string;
  message: string;
  date: IsoText;
  /** Empty if no number was chosen. */
  clientNumber: string;
};

/** Returns the stored draft. Removes it from the storage if it is invalid or empty. */
export function readInteractionDraft(
  id: string,
  userGuid: string,
  storage: InteractionStorage,
): StoredInteractionDraft | undefined {
  const text = storage.getItem(draftKey(id, userGuid));
  if (text === null) return undefined;
  const draft = parseDraft(text);
  if (draft && isValidDraft(draft, id)) return draft;
  removeInteractionDraft(id, userGuid, storage);
  return undefined;
}

function isValidDraft(draft: StoredInteractionDraft, id: string): boolean {
  const hasContent = !!draft.message || !!draft.clientNumber;
  const hasValidDate = !!Date.parse(draft.date);
  return draft.id === id && hasContent && hasValidDate;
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
  if (!draft) return undefined;
  return { message: draft.message, date: new Date(draft.date), number: draft.clientNumber };
}

/** Reads a draft from its stored JSON. Returns undefined if the text is missing or invalid. */
export function parseInteractionDraft(text: string | null): InteractionDraft | undefined {
  const draft = text === null ? null : parseDraft(text);
  return toInteractionDraft(draft || undefined);
}

/** The storage key for the client's phone number that the user has chosen for messages. */
export function activeChannelStorageKey(id: string): string {
  return `interaction-message-channel-${id}`;
}

/**
 * Marks the phone number that the user has chosen for messages as `active`. If there is no such
 * number, marks the first one.
 */
export function applyActiveChannel(
  interaction: Interaction,
  storage: InteractionStorage,
  { isCached = false } = {},
): Interaction {
  const { channels } = interaction;
  if (!channels) return interaction;
  const storageKey = activeChannelStorageKey(interaction.id);
  const chosenId = storage.getItem(storageKey);
  const chosenIndex = chosenId ? findChannelIndex(channels, chosenId) : -1;
  const isChosenChannelMissing = chosenId !== null && chosenIndex < 0;
  // A cached client's numbers may be outdated, so the chosen number may still exist.
  if (isChosenChannelMissing && !isCached) storage.removeItem(storageKey);
  const activeIndex = chosenIndex < 0 ? 0 : chosenIndex;
  const isActive = (index: number) => index === activeIndex;
  const hasChanged = channels.some(({ active }, index) => active !== isActive(index));
  // An unchanged interaction must stay the same object. Otherwise subscribers would be notified.
  if (!hasChanged) return interaction;
  return {
    ...interaction,
    channels: channels.map((channel, index) => ({ ...channel, active: isActive(index) })),
  };
}

/**
 * Finds the channel that the user has chosen. If the user chose it before the contact was loaded,
 * `id` is a synthetic id that contains the phone number.
 */
const findChannelIndex = (channels: readonly InteractionChannel[], id: string): number =>
  channels.findIndex(
    ({ channelId, phone }) => channelId === id || (!!phone && isSyntheticInteractionFor(id, phone)),
  );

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
