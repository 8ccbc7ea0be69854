/** The limit for a client's comment, and also for a note about a call or message. */
export const ContactCommentMaxLength = 900;
