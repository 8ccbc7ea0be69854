import { isDigits } from './text-utils.model';

export const GUID_LENGTH = 36;

export const isGuid = (text: string): boolean =>
  /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i.test(text);

/** Groups 32 hexadecimal digits, with or without dashes; what follows them is dropped. */
export function formatGuid(text: string): string {
  const digits = text.replaceAll('-', '').slice(0, 32);
  const guid = digits.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
  if (!isGuid(guid)) throw new Error(`Cannot format string '${text}' as a GUID`);
  return guid;
}

/** The decimal digits stand at the end: 5 becomes 00000000-0000-0000-0000-000000000005. */
export const guidFromNumber = (value: number): string =>
  formatGuid(String(value).padStart(32, '0'));

export function guidToNumber(guid: string): number {
  const digits = guid.replaceAll('-', '');
  const value = Number(digits);
  // "1e5" reads as a number too, but has a letter.
  if (!isDigits(digits) || !Number.isSafeInteger(value)) {
    throw new Error(`Cannot make number from '${guid}' as a GUID`);
  }
  return value;
}

/** Random in all its digits: it carries no version. */
export function randomGuid(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  return formatGuid(Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join(''));
}
