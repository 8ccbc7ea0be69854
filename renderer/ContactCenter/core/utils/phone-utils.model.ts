import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';
import {
  dropTextBehindNumber,
  dropTrunkZero,
  hasLeadingPlus,
  readDialledNumber,
} from '@bridge/written-phone.model';

export const COUNTRY_CODE = '1';
export const LOCAL_NUMBER_LENGTH = 10;
export const FULL_NUMBER_LENGTH = LOCAL_NUMBER_LENGTH + COUNTRY_CODE.length;
export const INTERNATIONAL_NUMBER_PATTERN = /^\d{11,15}$/;
const LENGTH_WITHOUT_AREA_CODE = 7;
const extensionPattern = /^\d{2,3}$/;

type NormalizeOptions = { omitPlus?: boolean };
type PhoneOptions = { ignoreLength?: boolean; onlyFullNumber?: boolean };
type PhoneControlOptions = { allowExtensions?: boolean; allowLocal?: boolean; minLength?: number };
/** One of a contact's channels. Some channels have no phone number. */
type Channel = { phone?: string | null };

const digitsOf = (text: string) => text.replace(/\D/g, '');

/** Removes an extension or other text after a copied phone number, such as "ext. 12" or "#12". */
export const readCopiedPhone = (text: string): string =>
  dropTextBehindNumber(dropTrunkZero(text)).replace(
    /^((?:[^\d#,]*\d){10,15})[^\d#,]*[#,].*/s,
    '$1',
  );

export function normalizePhone(entered: string, { omitPlus }: NormalizeOptions = {}): string {
  const number = readDialledNumber(entered);
  return omitPlus ? trimLeadingPlus(number) : number;
}

/**
 * Returns whether the text is a phone number. By default, full numbers and extensions are valid.
 */
export function isValidPhone(
  text: string | null | undefined,
  { ignoreLength, onlyFullNumber }: PhoneOptions = {},
): boolean {
  if (text == null) return false;
  const phone = normalizePhone(text);
  if (ignoreLength) return /^\+?\d+$/.test(phone);
  const isFullNumber = /^\+?\d{10,15}$/.test(phone);
  if (isFullNumber || onlyFullNumber) return isFullNumber;
  return extensionPattern.test(phone);
}

export const isExtension = (text: string): boolean => extensionPattern.test(normalizePhone(text));

/**
 * Formats a full number as "+1 555 010 0000". The first digit is always treated as the country
 * code. Any other text is returned unchanged.
 */
export function formatPhone(text: string): string {
  const digits = normalizePhone(text, { omitPlus: true });
  if (!isValidPhone(digits, { onlyFullNumber: true })) return text;
  return `+${digits[0]} ${digits.slice(1, 4)} ${digits.slice(4, 7)} ${digits.slice(7)}`;
}

export const hasInternationalLength = (text: string): boolean =>
  INTERNATIONAL_NUMBER_PATTERN.test(digitsOf(text));

export function isOutsideCountryCodeOne(phone: string | { number: string }): boolean {
  const number = typeof phone === 'string' ? phone : phone.number;
  const digits = digitsOf(number);
  if (!digits) throw new Error(`invalid phone number value: ${number}`);
  return !digits.startsWith(COUNTRY_CODE);
}

export const isSamePhone = (a: string, b: string, options?: NormalizeOptions): boolean =>
  normalizePhone(a, options) === normalizePhone(b, options);

export const trimLeadingPlus = (text: string): string =>
  text.startsWith('+') ? text.slice(1) : text;

/** Validates a phone field. An empty field is valid, because `Validators.required` checks that. */
export function validatePhoneControl(
  { value }: Pick<AbstractControl<string | null>, 'value'>,
  options: PhoneControlOptions = { allowExtensions: true, allowLocal: true, minLength: 10 },
): ValidationErrors | null {
  if (!value) return null;
  const { allowExtensions, allowLocal, minLength = 0 } = options;
  const digitCount = digitsOf(value).length;
  const isAllowedExtension = allowExtensions && isExtension(value);
  const isAllowedLocalNumber =
    allowLocal && digitCount === LENGTH_WITHOUT_AREA_CODE && !hasLeadingPlus(value);
  const maxLength = 13;
  const hasAllowedLength = digitCount >= minLength && digitCount <= maxLength;
  const isFullNumber = hasAllowedLength || hasInternationalLength(value);
  const isValid = isAllowedExtension || isAllowedLocalNumber || isFullNumber;
  return isValid ? null : { phone: true };
}

export const phoneValidator =
  (options?: PhoneControlOptions): ValidatorFn =>
  (control) =>
    validatePhoneControl(control, options);

// A number that is stored without its country or area code is found if it has at least this many
// digits. A shorter number must match exactly.
const minPartialNumberLength = LENGTH_WITHOUT_AREA_CODE;

/**
 * Returns the number's digits, and shorter versions without the country or area code, because
 * contacts are often stored without these codes.
 */
export function getNumbersForSearch(number: string): Set<string> {
  const digits = digitsOf(number);
  const searchNumbers = new Set<string>();
  if (digits !== '') searchNumbers.add(digits);
  const maxPrefixLength = digits.length - minPartialNumberLength;
  for (let prefixLength = 1; prefixLength <= maxPrefixLength; prefixLength++) {
    searchNumbers.add(digits.slice(prefixLength));
  }
  return searchNumbers;
}

export const hasContactNumber = (
  channels: readonly Channel[] | null | undefined,
  number: string,
): boolean => resolveContactNumberIndex(channels, number) !== undefined;

/** Returns the position of the channel with this phone number. The first channel has position 1. */
export function resolveContactNumberIndex(
  channels: readonly Channel[] | null | undefined,
  number: string,
): number | undefined {
  const searchedDigits = digitsOf(number);
  const hasSearchedNumber = ({ phone }: Channel) => {
    const channelDigits = digitsOf(phone ?? '');
    const isLongEnoughForPartialMatch = channelDigits.length >= minPartialNumberLength;
    if (isLongEnoughForPartialMatch) return searchedDigits.endsWith(channelDigits);
    return channelDigits !== '' && channelDigits === searchedDigits;
  };
  const index = channels?.findIndex(hasSearchedNumber) ?? -1;
  const isFound = index >= 0;
  const positionShownToUser = index + 1;
  return isFound ? positionShownToUser : undefined;
}

export const isSearchedNumber = (
  { channels }: { channels?: readonly Channel[] | null },
  text: string,
): boolean => channels?.some(({ phone }) => phone?.includes(text)) ?? false;
