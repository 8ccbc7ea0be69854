import {
  GSM7_PART_LENGTH,
  GSM7_SINGLE_SMS_LENGTH,
  UCS2_PART_LENGTH,
  UCS2_SINGLE_SMS_LENGTH,
} from '@core/limits/message-limits.model';

export const MMS_TEXT_LENGTH = 1000;

/**
 * The characters of the compact 7-bit encoding for SMS, in the order of their codes. A message with
 * any other character, such as "€" or "@", counts as Unicode, and fewer characters fit into it.
 */
export const GSM7_ALPHABET =
  '£$¥èéùìòÇ\nØø\rÅåΔ_ΦΓΛΩΠΨΣΘΞ\u001bÆæßÉ !"#¤%&\'()*+,-./0123456789:;<=>?' +
  '¡ABCDEFGHIJKLMNOPQRSTUVWXYZÄÖÑÜ§¿abcdefghijklmnopqrstuvwxyzäöñüà';
const gsm7Codes = new Set(Array.from(GSM7_ALPHABET, (character) => character.charCodeAt(0)));

export type PartsAndRemainingSymbols = {
  /** Whether the message is empty, so that its full length is still available. */
  isFull?: boolean;
  /**
   * How many more characters fit into the last SMS part, or into the MMS. Negative if the text is
   * too long.
   */
  symbolsLeft: number;
  partCount: number;
};

export function isGsm7Text(text: string): boolean {
  for (let index = 0; index < text.length; index++) {
    if (!gsm7Codes.has(text.charCodeAt(index))) return false;
  }
  return true;
}

export function countSmsParts(text: string, maxParts: number): PartsAndRemainingSymbols {
  const { length } = text;
  const isGsm7 = isGsm7Text(text);
  const singleSmsLength = isGsm7 ? GSM7_SINGLE_SMS_LENGTH : UCS2_SINGLE_SMS_LENGTH;
  if (length <= singleSmsLength) {
    const isFullLengthLeft = length === 0;
    return { isFull: isFullLengthLeft, symbolsLeft: singleSmsLength - length, partCount: 1 };
  }
  const partLength = isGsm7 ? GSM7_PART_LENGTH : UCS2_PART_LENGTH;
  const partCount = Math.min(Math.ceil(length / partLength), maxParts);
  return { isFull: false, symbolsLeft: partCount * partLength - length, partCount };
}

export function countMmsSymbols(text: string): PartsAndRemainingSymbols {
  return { symbolsLeft: MMS_TEXT_LENGTH - text.length, partCount: 1 };
}
