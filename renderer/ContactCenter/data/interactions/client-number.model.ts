import { getNumbersForSearch, normalizePhone } from '@core/utils/phone-utils.model';
import type { InteractionChannel } from './interaction.model';

/** Numbers with fewer digits are extensions or service numbers, so they don't identify a client. */
const SHORTEST_CLIENT_NUMBER = 7;

/** Whether the address is a phone number. The address of a website visitor contains letters. */
const isNumber = (address: string): boolean => !/\p{L}/u.test(address);

/** Normalises a phone number. The address of a website visitor stays unchanged. */
export function normalizeAddress(address: string): string {
  return isNumber(address) ? normalizePhone(address) : address;
}

/** Returns a key for comparing addresses. The key of a phone number contains only its digits. */
export function toAddressKey(address: string): string {
  return isNumber(address) ? normalizePhone(address, { omitPlus: true }) : address;
}

/** Returns the keys of a phone number with and without its country and area codes. */
export function getAddressKeys(address: string): Set<string> {
  return isNumber(address) ? getNumbersForSearch(address) : new Set([address]);
}

/**
 * Like `getAddressKeys`, but returns an empty set for an extension, because clients don't have
 * extensions.
 */
export function getClientKeys(address: string): Set<string> {
  return isClientAddress(address) ? getAddressKeys(address) : new Set();
}

/** Whether the address is long enough to identify a client. */
export function isClientAddress(address: string): boolean {
  return !isNumber(address) || toAddressKey(address).length >= SHORTEST_CLIENT_NUMBER;
}

/** Returns a function that checks whether a client has any of these phone numbers. */
export function createPhoneSearch(
  numbers: readonly string[],
): (channels: readonly InteractionChannel[] | undefined) => boolean {
  const searchedKeys = new Set(numbers.flatMap((number) => [...getClientKeys(number)]));
  if (searchedKeys.size === 0) return () => false;
  return (channels) =>
    !!channels?.some(({ phone }) => phone && searchedKeys.has(toAddressKey(phone)));
}
