/*
 * Sorts error codes into groups, so callers can ask what a code concerns without listing codes.
 */
import type { ApiErrorCode } from '@core/utils/operation-status.model';

/**
 * The cast lets `includes` take any string; an unlisted code gives false.
 */
const isOneOf =
  (...codes: ApiErrorCode[]) =>
  (code: string): boolean =>
    (codes as string[]).includes(code);

export const isLoginOrExtensionOccupied = isOneOf('LoginOccupied', 'ExtensionOccupied');

export const isAddressError = isOneOf(
  'AddressProviderError',
  'AddressHouseNumberInvalid',
  'AddressStreetNameInvalid',
  'AddressCityInvalid',
  'AddressStateCodeInvalid',
  'AddressZipInvalid',
);

export const isPhoneError = isOneOf(
  'PhoneOccupied',
  'InternationalPhoneNotAllowed',
  'PhoneIsBusinessNumber',
);
