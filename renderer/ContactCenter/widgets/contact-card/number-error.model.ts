import type { ContactCardInfo } from '@data/people/contact-card.model';
import { ContactDuplicatedError } from '@data/interactions/contact-duplicated-error.model';

export type NumberError =
  | { kind: 'invalid'; text: string }
  /** Another client has the number. */
  | { kind: 'taken'; text: string; owner?: ContactCardInfo }
  /** The request has failed, so the same number may be saved again. */
  | { kind: 'failed'; text: string };

/** Converts a thrown error to the error shown next to the number. `text` says what has failed. */
export function toNumberError(error: unknown, text: string): NumberError {
  if (!(error instanceof ContactDuplicatedError)) return { kind: 'failed', text };
  const { contactId: id, name: displayName, phone, avatar } = error;
  return {
    kind: 'taken',
    text: 'Number already exists',
    owner: id ? { id, displayName, phone, avatar } : undefined,
  };
}
