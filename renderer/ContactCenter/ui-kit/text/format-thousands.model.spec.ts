/*
 * Checks the grouping of digits for missing, small, negative, textual and fractional values.
 */
import { formatThousands } from './format-thousands.model';

it.each([
  [undefined, ''],
  [0, '0'],
  [999, '999'],
  [1000, '1,000'],
  [-123456, '-123,456'],
  ['1234567', '1,234,567'],
  [1234.5678, '1,234.5678'],
])('%o reads %s', (value, text) => expect(formatThousands(value)).toBe(text));
