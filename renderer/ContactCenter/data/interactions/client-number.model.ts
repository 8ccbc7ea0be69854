import { getNumbersForSearch, normalizePhone } from '@core/utils/phone-utils.model';
import type { InteractionChannel } from './interaction.model';

/** Shorter ones are extensions and service numbers, which belong to no client. */
const SHORTEST_CLIENT_NUMBER = 7;

/** The digits under which a client with this number may be stored; they are the keys of the store's index. */
export function getClientNumberForms(number: string): Set<string> {
  const forms = getNumbersForSearch(number);
  return isClientNumber(number) ? forms : new Set();
}

/** Whether a number is long enough to tell a client by it. */
export function isClientNumber(number: string): boolean {
  return normalizePhone(number, { omitPlus: true }).length >= SHORTEST_CLIENT_NUMBER;
}

/** Tells whether channels hold one of the numbers; made once, to be asked for every row. */
export function createPhoneSearch(
  numbers: readonly string[],
): (channels: readonly InteractionChannel[] | undefined) => boolean {
  const forms = new Set(numbers.flatMap((number) => [...getClientNumberForms(number)]));
  if (!forms.size) return () => false;
  return (channels) =>
    !!channels?.some(({ phone }) => phone && forms.has(normalizePhone(phone, { omitPlus: true })));
}
