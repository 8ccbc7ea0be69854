/*
 * Checks the number formatting: rounding to two decimals, a plus sign only above zero, and a bare
 * dash for null even if the type is "percent".
 */
import { formatNumberValue, type NumberValue } from './number-value.model';

it.each<[NumberValue, string]>([
  [{ value: 1234.567 }, '1,234.57'],
  [{ value: 1.005 }, '1.01'],
  [{ value: 12, alwaysShowSign: true }, '+12'],
  [{ value: 0, alwaysShowSign: true }, '0'],
  [{ value: -3.25, alwaysShowSign: true }, '-3.25'],
  [{ value: 45.678, type: 'percent' }, '45.68%'],
  [{ value: null, type: 'percent' }, '-'],
])('formats %o as %s', (value, text) => expect(formatNumberValue(value)).toBe(text));
