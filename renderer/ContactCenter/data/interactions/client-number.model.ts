import { getNumbersForSearch, normalizePhone } from '@core/utils/phone-utils.model';
import type { InteractionChannel } from './interaction.model';

/** Shorter numbers are extensions or service numbers, never client numbers. */
const SHORTEST_CLIENT_NUMBER = 7;

/** Website visitors have an address with letters instead of a phone number. */
const isNumber = (address: string): boolean => !/\p{L}/u.test(address);

/** Returns the number in its stored format. The address of a visitor stays unchanged. */
export function normalizeAddress(address: string): string {
  return isNumber(address) ? normalizePhone(address) : address;
}

/** Two addresses are the same if their keys are equal. In phone numbers, only the digits count. */
export function toAddressKey(address: string): string {
  return isNumber(address) ? normalizePhone(address, { omitPlus: true }) : address;
}

/** Returns all keys that the number may be stored under, with and without its country prefix. */
export function getAddressKeys(address: string): Set<string> {
  return isNumber(address) ? getNumbersForSearch(address) : new Set([address]);
}

/** Like `getAddressKeys`, but returns an empty set for an extension. */
export function getClientKeys(address: string): Set<string> {
  return isClientAddress(address) ? getAddressKeys(address) : new Set();
}

/** Whether the address is long enough to identify a client. */
export function isClientAddress(address: string): boolean {
  return !isNumber(address) || toAddressKey(address).length >= SHORTEST_CLIENT_NUMBER;
}

/** Returns a function that checks whether channels contain one of the numbers. */
export function createPhoneSearch(
  numbers: readonly string[],
): (channels: readonly InteractionChannel[] | undefined) => boolean {
  const keys = new Set(numbers.flatMap((number) => [...getClientKeys(number)]));
  if (!keys.size) return () => false;
  return (channels) => !!channels?.some(({ phone }) => phone && keys.has(toAddressKey(phone)));
}
