import type { ContactCardInfo } from '@data/people/contact-card.model';
import { ContactDuplicatedError } from '@data/interactions/contact-duplicated-error.model';

export type NumberError =
  | { kind: 'invalid'; text: string }
  /** Another client already has the number. `owner` is this client. */
  | { kind: 'taken'; text: string; owner?: ContactCardInfo }
  /** The request has failed, so the user may try to save the same number again. */
  | { kind: 'failed'; text: string };

/**
 * Converts an error that was thrown while saving a phone number. `failureText` is the message for a
 * failed request.
 */
export function toNumberError(error: unknown, failureText: string): NumberError {
  const isNumberTaken = error instanceof ContactDuplicatedError;
  if (!isNumberTaken) return { kind: 'failed', text: failureText };
  const { contactId: id, name: displayName, phone, avatar } = error;
  return {
    kind: 'taken',
    text: 'Number already exists',
    owner: id ? { id, displayName, phone, avatar } : undefined,
  };
}
