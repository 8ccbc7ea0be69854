import { dropTextBehindNumber, readDialledNumber } from '@bridge/written-phone.model';

/** The URL schemes of links that contain a phone number. */
export const phoneSchemes = ['tel', 'callto', 'brevane'] as const;

/**
 * Returns the number to dial. A number without a country code is treated as a North American one.
 * Returns an empty string if there are no digits.
 */
export function formatNumber(text: string): string {
  // Removes parameters after ";", and an extension after a comma, a letter or "#".
  const [number = ''] = dropTextBehindNumber(text)
    .replace(/^((?:[^\d#]*\d){10,15})[^\d#]*#.*/s, '$1')
    .split(/[;,]/);
  const dialled = readDialledNumber(number);
  if (!/\d/.test(dialled)) return '';
  if (dialled.startsWith('+')) return dialled;
  // Extensions and emergency numbers have two or three digits.
  const isShort = dialled.length === 2 || dialled.length === 3;
  if (isShort) return dialled;
  return dialled.startsWith('1') ? `+${dialled}` : `+1${dialled}`;
}

/**
 * Reads the phone number from a link. In links with "//", the number is the host. Throws if the
 * percent-encoding is invalid.
 */
export const readPhoneLink = ({ host, pathname }: URL): string =>
  formatNumber(decodeURIComponent(host || pathname));
