import type { ContactCardInfo } from '@data/people/contact-card.model';
import { ContactDuplicatedError } from '@data/interactions/contact-duplicated-error.model';

/** Why a number was not saved. */
export type NumberError = {
  text: string;
  /** Whether the request has failed, so that the same number may be saved again. */
  isFailure?: boolean;
  /** The client who has the number. */
  owner?: ContactCardInfo;
};

/** Describes a thrown error. With another cause than a taken number, the text says what failed. */
export function toNumberError(error: unknown, text: string): NumberError {
  if (!(error instanceof ContactDuplicatedError)) return { text, isFailure: true };
  const { contactId: id, name: displayName, phone, avatar } = error;
  return {
    text: 'Number already exists',
    owner: id ? { id, displayName, phone, avatar } : undefined,
  };
}
