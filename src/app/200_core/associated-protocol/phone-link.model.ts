import { dropTextBehindNumber, readDialledNumber } from '@bridge/written-phone.model';

/** The URL schemes of links that contain a phone number. */
export const phoneSchemes = ['tel', 'callto', 'brevane'] as const;

/**
 * Returns the number to dial. A number without a country code is treated as a North American one.
 * Returns an empty string if there are no digits.
 */
export function formatNumber(text: string): string {
  // Removes an extension or parameters after the number, such as "#12" or ";ext=12".
  const [number = ''] = dropTextBehindNumber(text)
    .replace(/^((?:[^\d#]*\d){10,15})[^\d#]*#.*/s, '$1')
    .split(/[;,]/);
  const dialledNumber = readDialledNumber(number);
  if (!/\d/.test(dialledNumber)) return '';
  if (dialledNumber.startsWith('+')) return dialledNumber;
  // Extensions and emergency numbers have two or three digits.
  const isShortNumber = dialledNumber.length === 2 || dialledNumber.length === 3;
  if (isShortNumber) return dialledNumber;
  return dialledNumber.startsWith('1') ? `+${dialledNumber}` : `+1${dialledNumber}`;
}

/**
 * Reads the phone number from a link. In links with "//", the number is the host. Throws if the
 * percent-encoding is invalid.
 */
export const readPhoneLink = ({ host, pathname }: URL): string =>
  formatNumber(decodeURIComponent(host || pathname));
