/** The maximum length of a client's comment, and of a note about a call or message. */
export const ContactCommentMaxLength = 900;
