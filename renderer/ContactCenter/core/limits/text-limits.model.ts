/** In characters, of a client's comment and also of a note about a call or message. */
export const ContactCommentMaxLength = 900;
