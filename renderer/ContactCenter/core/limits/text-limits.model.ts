/** The maximum length of a comment about a client, and of a note about a call or message. */
export const ContactCommentMaxLength = 900;
