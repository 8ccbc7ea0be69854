import type { Interaction, InteractionDraft } from './interaction.model';

// When the user starts to add a client or to write to a new number, a placeholder appears in the
// list. The backend doesn't know about placeholders.

export const NEW_CONTACT_ID = 'new_contact';
export const NEW_MESSAGE_ID = 'new_sms';
/** The channel id of the phone number that the user has typed for a new client or message. */
export const NEW_CHANNEL_ID = 'NEW_CHANNEL';

/** The channel id of a new e-mail address while it is being saved. */
export const toTemporaryChannelId = (email: string): string => `temp-${email}`;
export const isTemporaryChannelId = (channelId: string): boolean => channelId.startsWith('temp-');

export const isNewContactId = (id: string): boolean => id === NEW_CONTACT_ID;
export const isNewMessageId = (id: string): boolean => id === NEW_MESSAGE_ID;
export const isPlaceholderId = (id: string): boolean => isNewContactId(id) || isNewMessageId(id);
export const isNewContactInteraction = ({ id }: Interaction): boolean => isNewContactId(id);
export const isNewMessageInteraction = ({ id }: Interaction): boolean => isNewMessageId(id);

export function createNewContactPlaceholder(): Interaction {
  return createPlaceholder(NEW_CONTACT_ID);
}

export function createNewMessagePlaceholder(draft?: InteractionDraft): Interaction {
  return { ...createPlaceholder(NEW_MESSAGE_ID), draft };
}

function createPlaceholder(id: string): Interaction {
  const created = new Date();
  return {
    id,
    created,
    created_at: created.toISOString(),
    userGuid: '',
    login: '',
    first_name: '',
    last_name: '',
    email: '',
    is_me: false,
    phones: [],
  };
}
