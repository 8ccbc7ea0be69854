/** Returns "1,234,567.891" for 1234567.891. */
export function formatThousands(value: number | string | null | undefined): string {
  const [whole = '', ...fraction] = String(value ?? '').split('.');
  // The lookbehind requires a digit before each comma, so -123456 becomes -123,456 and not
  // -,123,456.
  return [whole.replace(/(?<=\d)(?=(?:\d{3})+$)/g, ','), ...fraction].join('.');
}
