import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';

export const COUNTRY_CODE = '1';
export const LOCAL_NUMBER_LENGTH = 10;
export const FULL_NUMBER_LENGTH = LOCAL_NUMBER_LENGTH + COUNTRY_CODE.length;
/** There, the zero of a number is dialled from abroad too. */
const ITALY = '39';
export const INTERNATIONAL_NUMBER_PATTERN = /^\d{11,15}$/;

type NormalizeOptions = { omitPlus?: boolean };
type PhoneOptions = { ignoreLength?: boolean; onlyFullNumber?: boolean };
type PhoneControlOptions = { allowExtensions?: boolean; allowLocal?: boolean; minLength?: number };
/** A channel of a contact. Some channels have no phone. */
type Channel = { phone?: string | null };

const digitsOf = (text: string) => text.replace(/\D/g, '');

/**
 * Returns whether a "+" stands before the first digit. Copied numbers may have brackets or
 * invisible characters around it.
 */
export const hasLeadingPlus = (text: string): boolean => /^\D*\+/.test(text);

/** Removes a "(0)" behind a country code, which is dialled only within the country. */
function dropTrunkZero(text: string): string {
  if (!text.includes('(0)')) return text; // nearly always
  const withZero = /^(\D*(?:\+|00|011)\D*(\d{1,3})\D*)\(0\)/;
  return text.replace(withZero, (found, number: string, code: string) =>
    code === ITALY ? found : number,
  );
}

/**
 * Returns the part of a copied number that is dialled. An extension or other text begins with a
 * letter, or parted by "#" or a comma from a whole number.
 */
export const readCopiedPhone = (text: string): string =>
  dropTrunkZero(text)
    .replace(/(\d\P{L}*)\p{L}.*/su, '$1')
    .replace(/^((?:[^\d#,]*\d){10,15})[^\d#,]*[#,].*/s, '$1');

/** In front of a whole number, these are dialled in place of the "+". */
const exitCode = /^(011|00)(?=\d{10,15}$)/;

export function normalizePhone(entered: string, { omitPlus }: NormalizeOptions = {}): string {
  const text = dropTrunkZero(entered);
  const digits = digitsOf(text);
  const isInternational = hasLeadingPlus(text);
  const number = isInternational ? digits : digits.replace(exitCode, '');
  return (!omitPlus && (isInternational || number !== digits) ? '+' : '') + number;
}

/** Returns whether the text is a full number or an extension. The options change this rule. */
export function isValidPhone(
  text: string | null | undefined,
  { ignoreLength, onlyFullNumber }: PhoneOptions = {},
): boolean {
  if (text == null) return false;
  const phone = normalizePhone(text);
  if (ignoreLength) return /^\+?\d+$/.test(phone);
  return /^\+?\d{10,15}$/.test(phone) || (!onlyFullNumber && /^\d{2,3}$/.test(phone));
}

export const isExtension = (text: string): boolean => /^\d{2,3}$/.test(normalizePhone(text));

/**
 * Formats a full number and takes its first digit for the country code. Other texts are returned
 * unchanged.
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

export const trimLeadingPlus = (text: string): string => text.replace(/^\+/, '');

/** Validates a phone field. An empty field is valid, because `Validators.required` checks that. */
export function validatePhoneControl(
  { value }: Pick<AbstractControl<string | null>, 'value'>,
  options: PhoneControlOptions = { allowExtensions: true, allowLocal: true, minLength: 10 },
): ValidationErrors | null {
  if (!value) return null;
  const { allowExtensions, allowLocal, minLength = 0 } = options;
  const { length } = digitsOf(value);
  const isValid =
    (allowExtensions && isExtension(value)) ||
    (allowLocal && length === 7 && !hasLeadingPlus(value)) ||
    (length >= minLength && length < 14) ||
    hasInternationalLength(value);
  return isValid ? null : { phone: true };
}

export const phoneValidator =
  (options?: PhoneControlOptions): ValidatorFn =>
  (control) =>
    validatePhoneControl(control, options);

// The stored number may lack the country code, but the searched number may not.
const shortestSearched = 7;

/** Returns the digits of the number, and all endings under which a contact may be stored. */
export function getNumbersForSearch(number: string): Set<string> {
  const digits = digitsOf(number);
  const forms = new Set(digits ? [digits] : []);
  for (let start = 1; digits.length - start >= shortestSearched; start++) {
    forms.add(digits.slice(start));
  }
  return forms;
}

export const hasContactNumber = (
  channels: readonly Channel[] | null | undefined,
  number: string,
): boolean => resolveContactNumberIndex(channels, number) !== undefined;

/** Returns the position of the matching number, starting with 1. */
export function resolveContactNumberIndex(
  channels: readonly Channel[] | null | undefined,
  number: string,
): number | undefined {
  const searched = digitsOf(number);
  const index = channels?.findIndex(({ phone }) => {
    const stored = digitsOf(phone ?? '');
    return stored.length >= shortestSearched
      ? searched.endsWith(stored)
      : stored !== '' && stored === searched;
  });
  return index === undefined || index < 0 ? undefined : index + 1;
}

export const isSearchedNumber = (
  { channels }: { channels?: readonly Channel[] | null },
  text: string,
): boolean => channels?.some(({ phone }) => phone?.includes(text)) ?? false;
