import { hasLeadingPlus } from '@bridge/written-phone.model';
import {
  COUNTRY_CODE,
  FULL_NUMBER_LENGTH,
  LOCAL_NUMBER_LENGTH,
  normalizePhone,
  readCopiedPhone,
} from '../utils/phone-utils.model';
import { replaceFullWidthCharacters } from '../utils/text-utils.model';

const DIGIT_PLACEHOLDER = '0';
/** "0" is a placeholder for a digit. All other characters are inserted by the mask. */
export const PhoneMask = { base: '000 000 00000000', full: '+0 000 000 00000000' } as const;

export type EditedText = { text: string; caret: number };
export type MaskableText = EditedText & {
  /** Whether the text was pasted, dropped or set by the program, not typed. */
  isCopied?: boolean;
};

const digitsOf = (text: string) => text.replace(/\D/g, '');

/** Formats the digits of the text with the mask, and keeps the caret after the same digit. */
export function applyMask(edited: EditedText, mask: string): EditedText {
  const text = replaceFullWidthCharacters(edited.text);
  const digits = digitsOf(text);
  const maskPrefix = mask.slice(0, mask.indexOf(DIGIT_PLACEHOLDER));
  // Keeps a "+" that the user types before the first digit.
  const isOnlyPrefixTyped = digits === '' && text.includes(maskPrefix);
  const maskedText = isOnlyPrefixTyped ? maskPrefix : insertDigits(digits, mask);
  const digitsBeforeCaret = digitsOf(text.slice(0, edited.caret));
  const caret =
    digitsBeforeCaret === ''
      ? Math.min(edited.caret, maskPrefix.length)
      : insertDigits(digitsBeforeCaret, mask).length;
  return { text: maskedText, caret };
}

/** Fills the mask with the digits, and stops after the last digit. */
function insertDigits(digits: string, mask: string): string {
  let maskedText = '';
  let insertedDigitCount = 0;
  for (const maskCharacter of mask) {
    if (insertedDigitCount === digits.length) break;
    if (maskCharacter === DIGIT_PLACEHOLDER) {
      maskedText += digits.charAt(insertedDigitCount);
      insertedDigitCount += 1;
    } else {
      maskedText += maskCharacter;
    }
  }
  return maskedText;
}

/** Replaces the exit code (011 or 00) of a complete number with "+". */
function replaceExitCode(edited: EditedText): EditedText {
  const { text, caret } = edited;
  const normalizedNumber = normalizePhone(text);
  const hasExitCode = !hasLeadingPlus(text) && hasLeadingPlus(normalizedNumber);
  if (!hasExitCode) return edited;
  const digitCountBehindCaret = digitsOf(text.slice(caret)).length;
  const newCaret = Math.max(normalizedNumber.length - digitCountBehindCaret, '+'.length);
  return { text: normalizedNumber, caret: newCaret };
}

/**
 * Formats a phone number while the user types. Adds the country code to a complete local number,
 * and removes letters.
 */
export function maskPhone(edited: MaskableText): EditedText {
  const ordinaryText = replaceFullWidthCharacters(edited.text);
  const phoneText = edited.isCopied ? readCopiedPhone(ordinaryText) : ordinaryText;
  const { text, caret } = replaceExitCode({ text: phoneText, caret: edited.caret });
  const digits = digitsOf(text);
  if (hasLeadingPlus(text)) return applyMask({ text, caret }, PhoneMask.full);
  const mayBeginWithExitCode = /^(011|00)/.test(digits);
  if (mayBeginWithExitCode) return applyMask({ text, caret }, PhoneMask.base);
  if (digits.length >= FULL_NUMBER_LENGTH) return applyMask({ text, caret }, PhoneMask.full);
  if (digits.length === LOCAL_NUMBER_LENGTH && !digits.startsWith(COUNTRY_CODE)) {
    const completed = { text: COUNTRY_CODE + text, caret: caret + COUNTRY_CODE.length };
    return applyMask(completed, PhoneMask.full);
  }
  return applyMask({ text, caret }, PhoneMask.base);
}
