/** The schemes whose links become telephone numbers. */
export const phoneSchemes = ['tel', 'callto', 'brevane'] as const;

/** Empty without any digit. A number without a country code is North American. */
export function formatNumber(text: string): string {
  // Parameters follow, pauses for an extension, or a letter that names one.
  const [number = ''] = text.replace(/(\d\P{L}*)\p{L}.*/su, '$1').split(/[;,]/);
  const digits = number.replace(/\D/g, '');
  if (digits === '') return '';
  if (/^\D*\+/.test(number)) return `+${digits}`;
  const isShort = digits.length === 2 || digits.length === 3; // an extension or an emergency number
  if (isShort) return digits;
  return digits.startsWith('1') ? `+${digits}` : `+1${digits}`;
}

/** Links written with "//" carry the number as their host. Throws on a broken percent-encoding. */
export const readPhoneLink = ({ host, pathname }: URL): string =>
  formatNumber(decodeURIComponent(host || pathname));
