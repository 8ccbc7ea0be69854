import { getNumbersForSearch, normalizePhone } from '@core/utils/phone-utils.model';
import type { InteractionChannel } from './interaction.model';

/** Shorter ones are extensions and service numbers, which belong to no client. */
const SHORTEST_CLIENT_NUMBER = 7;

/** A visitor of the web site has an address of letters and digits in place of a number. */
const isNumber = (address: string): boolean => !/\p{L}/u.test(address);

/** Returns the stored form of a number. The address of a visitor is stored as it is. */
export function normalizeAddress(address: string): string {
  return isNumber(address) ? normalizePhone(address) : address;
}

/** Returns what a number or address is compared by: of a number only the digits count. */
export function toAddressKey(address: string): string {
  return isNumber(address) ? normalizePhone(address, { omitPlus: true }) : address;
}

/** Returns the keys under which the number may have been stored, as it may lack a country prefix. */
export function getAddressKeys(address: string): Set<string> {
  return isNumber(address) ? getNumbersForSearch(address) : new Set([address]);
}

/** Like `getAddressKeys`, but an extension leads to no client. */
export function getClientKeys(address: string): Set<string> {
  return isClientAddress(address) ? getAddressKeys(address) : new Set();
}

/** Whether the address is long enough to tell a client by it. */
export function isClientAddress(address: string): boolean {
  return !isNumber(address) || toAddressKey(address).length >= SHORTEST_CLIENT_NUMBER;
}

/** Prepares the numbers once for a search through many rows. */
export function createPhoneSearch(
  numbers: readonly string[],
): (channels: readonly InteractionChannel[] | undefined) => boolean {
  const keys = new Set(numbers.flatMap((number) => [...getClientKeys(number)]));
  if (!keys.size) return () => false;
  return (channels) => !!channels?.some(({ phone }) => phone && keys.has(toAddressKey(phone)));
}
