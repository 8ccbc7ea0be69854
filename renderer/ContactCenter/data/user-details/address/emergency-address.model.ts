import type { EmergencyAddress, EmergencyAddressSettings } from '../user-details.model';
import { canadianProvinceOptions, type StateOption, usStateOptions } from './states.model';

export const EmergencyCountry = { US: 'US', CA: 'CA', Other: 'other' } as const;
export type EmergencyCountry = (typeof EmergencyCountry)[keyof typeof EmergencyCountry];

export const emergencyCountryOptions: readonly { value: EmergencyCountry; label: string }[] = [
  { value: EmergencyCountry.US, label: 'USA' },
  { value: EmergencyCountry.CA, label: 'Canada' },
  {
    value: EmergencyCountry.Other,
    label: 'I reside in another country and don’t have an Emergency Address',
  },
];

export const isUsOrCanada = (country: string | null | undefined): country is 'US' | 'CA' =>
  country === EmergencyCountry.US || country === EmergencyCountry.CA;

/** Returns the country to select in the address form when it opens with these settings. */
export function emergencyCountryOf(settings: EmergencyAddressSettings): EmergencyCountry {
  if (settings.non_us_country) return EmergencyCountry.Other;
  const country = settings.emergency_address?.country;
  return isUsOrCanada(country) ? country : EmergencyCountry.US;
}

/** Copies the address fields. Leaves out any other fields that the object may have. */
export const copyEmergencyAddress = (
  address: Partial<EmergencyAddress> | null,
): Required<EmergencyAddress> => ({
  house_number: address?.house_number ?? '',
  street_name: address?.street_name ?? '',
  address_line_2: address?.address_line_2 ?? '',
  city: address?.city ?? '',
  state_code: address?.state_code ?? '',
  zip: address?.zip ?? '',
  country: address?.country ?? '',
});

export const toEmergencyAddressSettings = (
  address: EmergencyAddress | null,
  isOutsideUs: boolean | undefined,
): EmergencyAddressSettings => ({
  non_us_country: isOutsideUs === true,
  emergency_address: address,
});

export const listStates = (country: string | null | undefined): readonly StateOption[] =>
  country === EmergencyCountry.CA ? canadianProvinceOptions : usStateOptions;

/**
 * Finds a US state or Canadian province by its code. Returns undefined if the code belongs to the
 * other country.
 */
export const findState = (
  country: string | null | undefined,
  code: string | null | undefined,
): StateOption | undefined => listStates(country).find(({ value }) => value === code);

/** Whether the state's code or name starts with the search text. */
export function matchesFilter({ value, label }: StateOption, search: string): boolean {
  const start = search.trim().toLowerCase();
  return [value, label].some((text) => text.toLowerCase().startsWith(start));
}

/** `empty` means that no field is filled in, `notFull` that a required field is missing. */
export function checkAddressFields(address: EmergencyAddress | null): {
  empty: boolean;
  notFull: boolean;
} {
  if (!address) return { empty: true, notFull: true };
  const { country, address_line_2, ...required } = copyEmergencyAddress(address);
  const state = findState(country, required.state_code)?.value ?? '';
  const texts = Object.values({ ...required, state_code: state }).map((text) => text.trim());
  return {
    empty: [...texts, address_line_2].every((text) => !text),
    notFull: !country || texts.some((text) => !text),
  };
}
