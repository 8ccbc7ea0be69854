export const MAX_SMS_PARTS = 12;

// Characters, when all of them are in the GSM 7-bit alphabet. Parts of a longer message hold fewer.
export const GSM7_SINGLE_SMS_LENGTH = 160;
export const GSM7_PART_LENGTH = 153;

// Characters of any other text.
export const UCS2_SINGLE_SMS_LENGTH = 70;
export const UCS2_PART_LENGTH = 67;

export const ALLOWED_UPLOAD_FILES_COUNT = 10;
/** All attachments of a message together. */
export const ALLOWED_UPLOAD_SIZE_IN_BYTES = 500_000;
