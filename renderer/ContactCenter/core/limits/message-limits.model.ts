export const MAX_SMS_PARTS = 12;

// The maximum number of characters in a single SMS, and in each part of a longer message. These
// limits apply if all characters belong to the GSM 7-bit alphabet.
export const GSM7_SINGLE_SMS_LENGTH = 160;
export const GSM7_PART_LENGTH = 153;

// The limits for a message with characters outside the GSM 7-bit alphabet, such as emojis.
export const UCS2_SINGLE_SMS_LENGTH = 70;
export const UCS2_PART_LENGTH = 67;

export const ALLOWED_UPLOAD_FILES_COUNT = 10;
/** The maximum total size of a message's attachments. */
export const ALLOWED_UPLOAD_SIZE_IN_BYTES = 500_000;
