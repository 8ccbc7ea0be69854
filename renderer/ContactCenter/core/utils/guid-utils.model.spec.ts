/*
 * Checks that GUIDs are formatted, created at random, and converted to numbers and back, and that
 * unsuitable input throws an error.
 */
import { formatGuid, guidFromNumber, guidToNumber, isGuid, randomGuid } from './guid-utils.model';

it('formats the first 32 hexadecimal digits, and rejects a text with fewer digits', () => {
  expect(formatGuid('0123456789ABcdef0123456789abcdef-more')).toBe(
    '01234567-89AB-cdef-0123-456789abcdef',
  );
  expect(() => formatGuid('a'.repeat(31))).toThrow(`Cannot format string '${'a'.repeat(31)}'`);
  // Long enough, but "g" is not a hexadecimal digit.
  expect(() => formatGuid('g'.repeat(32))).toThrow('as a GUID');
});

it('converts a number to a guid and back', () => {
  expect(guidFromNumber(5)).toBe('00000000-0000-0000-0000-000000000005');
  expect(guidToNumber(guidFromNumber(5))).toBe(5);
});

// `Number` would read the digits "1e5" as 100,000, and the second value is too large for an exact
// integer.
it.each(['00000000-0000-0000-0000-0000000001e5', '99999999-0000-0000-0000-000000000000', ''])(
  'finds no number in "%s"',
  (guid) => expect(() => guidToNumber(guid)).toThrow(`Cannot make number from '${guid}' as a GUID`),
);

it('creates random guids', () => {
  expect(isGuid(randomGuid())).toBe(true);
  expect(randomGuid()).not.toBe(randomGuid());
});
