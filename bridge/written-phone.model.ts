/** In Italy, the first zero of a local number is also dialled from abroad. */
const ITALY = '39';
/** In front of a whole number, these are dialled in place of the "+". */
const exitCode = /^(011|00)(?=\d{10,15}$)/;

/**
 * Returns whether a "+" stands before the first digit. Copied numbers may have brackets or
 * invisible characters around it.
 */
export const hasLeadingPlus = (text: string): boolean => /^\D*\+/.test(text);

/** Removes a "(0)" behind a country code, which is dialled only within the country. */
export function dropTrunkZero(text: string): string {
  if (!text.includes('(0)')) return text; // nearly always
  const withZero = /^(\D*(?:\+|00|011)\D*(\d{1,3})\D*)\(0\)/;
  return text.replace(withZero, (found, number: string, code: string) =>
    code === ITALY ? found : number,
  );
}

/** Removes all from the first letter behind the number on, such as "ext. 12". */
export const dropTextBehindNumber = (text: string): string =>
  text.replace(/(\d\P{L}*)\p{L}.*/su, '$1');

/** Returns the digits to dial, with a "+" in front if they begin with a country code. */
export function readDialledNumber(text: string): string {
  const digits = dropTrunkZero(text).replace(/\D/g, '');
  return hasLeadingPlus(text) ? `+${digits}` : digits.replace(exitCode, '+');
}
