import type { ContactCardInfo } from '@data/people/contact-card.model';
import { ContactDuplicatedError } from '@data/interactions/contact-duplicated-error.model';

export type NumberError =
  | { kind: 'invalid'; text: string }
  /** Another client, the `owner`, already has the number. */
  | { kind: 'taken'; text: string; owner?: ContactCardInfo }
  /** The request has failed, so the user may try to save the same number again. */
  | { kind: 'failed'; text: string };

/**
 * Returns the error to show when a phone number couldn't be saved. The message is `failureText`,
 * unless another client already has the number.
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
