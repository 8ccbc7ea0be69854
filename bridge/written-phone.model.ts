/** In Italy, the first zero of a local number is also dialled from abroad. */
const ITALY = '39';
/** The prefixes for international calls. Before a complete number, they mean the same as "+". */
const exitCode = /^(011|00)(?=\d{10,15}$)/;

/**
 * Returns whether there is a "+" before the first digit. In copied numbers, brackets or invisible
 * characters may come before the "+".
 */
export const hasLeadingPlus = (text: string): boolean => /^\D*\+/.test(text);

/** Removes a "(0)" after a country code, because this zero is only dialled within the country. */
export function dropTrunkZero(text: string): string {
  if (!text.includes('(0)')) return text; // Skips the slow expression below for most numbers.
  const countryCodeAndZero = /^(\D*(?:\+|00|011)\D*(\d{1,3})\D*)\(0\)/;
  return text.replace(countryCodeAndZero, (match, textBeforeZero: string, countryCode: string) => {
    const isZeroDialledFromAbroad = countryCode === ITALY;
    return isZeroDialledFromAbroad ? match : textBeforeZero;
  });
}

/** Removes any text after the number, such as "ext. 12". */
export const dropTextBehindNumber = (text: string): string =>
  text.replace(/(\d\P{L}*)\p{L}.*/su, '$1');

/** Returns the digits to dial, with a "+" in front if they begin with a country code. */
export function readDialledNumber(text: string): string {
  const digits = dropTrunkZero(text).replace(/\D/g, '');
  return hasLeadingPlus(text) ? `+${digits}` : digits.replace(exitCode, '+');
}
