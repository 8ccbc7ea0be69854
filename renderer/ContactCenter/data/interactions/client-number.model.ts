import { getNumbersForSearch, normalizePhone } from '@core/utils/phone-utils.model';
import type { InteractionChannel } from './interaction.model';

/** Shorter ones are extensions and service numbers, which belong to no client. */
const SHORTEST_CLIENT_NUMBER = 7;

/** The address of a web-site visitor contains letters, and is not a number. */
const isNumber = (address: string): boolean => !/\p{L}/u.test(address);

/** Returns the stored form of a number. The address of a visitor is stored as it is. */
export function normalizeAddress(address: string): string {
  return isNumber(address) ? normalizePhone(address) : address;
}

/** Returns the key for comparing addresses. Only the digits of a number count. */
export function toAddressKey(address: string): string {
  return isNumber(address) ? normalizePhone(address, { omitPlus: true }) : address;
}

/** Returns all keys under which the number may be stored, since it may lack its country prefix. */
export function getAddressKeys(address: string): Set<string> {
  return isNumber(address) ? getNumbersForSearch(address) : new Set([address]);
}

/** Like `getAddressKeys`, but returns nothing for an extension. */
export function getClientKeys(address: string): Set<string> {
  return isClientAddress(address) ? getAddressKeys(address) : new Set();
}

/** Whether the address is long enough to identify a client. */
export function isClientAddress(address: string): boolean {
  return !isNumber(address) || toAddressKey(address).length >= SHORTEST_CLIENT_NUMBER;
}

/** Returns a function that looks for the numbers in the channels of many interactions. */
export function createPhoneSearch(
  numbers: readonly string[],
): (channels: readonly InteractionChannel[] | undefined) => boolean {
  const keys = new Set(numbers.flatMap((number) => [...getClientKeys(number)]));
  if (!keys.size) return () => false;
  return (channels) => !!channels?.some(({ phone }) => phone && keys.has(toAddressKey(phone)));
}
