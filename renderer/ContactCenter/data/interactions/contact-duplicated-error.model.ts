import { joinFullName } from '@core/utils/text-utils.model';

export type DuplicatedContact = {
  contactId?: string;
  displayName?: string;
  firstName?: string;
  lastName?: string;
  avatars?: { small_url?: string };
  channels?: { phone?: string }[];
};

/**
 * Thrown when a phone number can't be saved because another client already has it. The fields of
 * the error describe the other client.
 */
export class ContactDuplicatedError extends Error {
  readonly contactId?: string;
  override readonly name: string;
  readonly avatar?: string;
  readonly phone: string;

  /** `answer` is the body of the backend's error response. */
  constructor(answer: { data?: DuplicatedContact[] } | null) {
    super('Contact duplicated');
    const contact = answer?.data?.[0];
    this.contactId = contact?.contactId;
    this.name = contact?.displayName ?? joinFullName(contact?.firstName, contact?.lastName);
    this.avatar = contact?.avatars?.small_url;
    this.phone = contact?.channels?.[0]?.phone ?? '';
  }
}
