import { isDigits } from './text-utils.model';

export const GUID_LENGTH = 36;

export const isGuid = (text: string): boolean =>
  /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i.test(text);

/** Formats the first 32 hexadecimal digits as a guid. Existing dashes don't matter. */
export function formatGuid(text: string): string {
  const digits = text.replaceAll('-', '').slice(0, 32);
  if (!/^[\da-f]{32}$/i.test(digits)) throw new Error(`Cannot format string '${text}' as a GUID`);
  const part = (start: number, end: number) => digits.slice(start, end);
  return `${part(0, 8)}-${part(8, 12)}-${part(12, 16)}-${part(16, 20)}-${part(20, 32)}`;
}

/**
 * Returns a guid that ends with the decimal digits: 5 becomes 00000000-0000-0000-0000-000000000005.
 */
export const guidFromNumber = (value: number): string =>
  formatGuid(String(value).padStart(32, '0'));

export function guidToNumber(guid: string): number {
  const digits = guid.replaceAll('-', '');
  const value = Number(digits);
  // Checks for digits, because `Number` would accept text such as "1e5".
  if (!isDigits(digits) || !Number.isSafeInteger(value)) {
    throw new Error(`Cannot make number from '${guid}' as a GUID`);
  }
  return value;
}

/** Returns a guid in which all 32 digits are random, even the one for the version. */
export function randomGuid(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  return formatGuid(Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join(''));
}
