/** The schemes whose links become telephone numbers. */
export const phoneSchemes = ['tel', 'callto', 'brevane'] as const;

/**
 * Returns an empty text if there is no digit. A number without a country code is taken for a North
 * American one.
 */
export function formatNumber(text: string): string {
  // The number may be followed by parameters, by pauses before an extension, or by a letter or "#" that
  // names an extension.
  const [number = ''] = text
    .replace(/(\d\P{L}*)\p{L}.*/su, '$1')
    .replace(/^((?:[^\d#]*\d){10,15})[^\d#]*#.*/s, '$1')
    // Behind a country code, a "(0)" is dialled in Italy alone.
    .replace(/^(\D*(?:\+|00|011)\D*(?!39\D)\d{1,3}\D*)\(0\)/, '$1')
    .split(/[;,]/);
  const digits = number.replace(/\D/g, '');
  if (digits === '') return '';
  if (/^\D*\+/.test(number)) return `+${digits}`;
  // In front of a whole number, these are dialled in place of the "+".
  const international = digits.replace(/^(011|00)(?=\d{10,15}$)/, '+');
  if (international !== digits) return international;
  // Extensions and emergency numbers have two or three digits.
  const isShort = digits.length === 2 || digits.length === 3;
  if (isShort) return digits;
  return digits.startsWith('1') ? `+${digits}` : `+1${digits}`;
}

/**
 * Reads the number of a link. In links with "//", it is the host. Throws if the percent-encoding is
 * invalid.
 */
export const readPhoneLink = ({ host, pathname }: URL): string =>
  formatNumber(decodeURIComponent(host || pathname));
