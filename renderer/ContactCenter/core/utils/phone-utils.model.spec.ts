/*
 * Checks how phone numbers are normalized, validated, formatted and found among a contact's
 * channels.
 */
import {
  formatPhone,
  getNumbersForSearch,
  hasContactNumber,
  isOutsideCountryCodeOne,
  isValidPhone,
  normalizePhone,
  resolveContactNumberIndex,
  validatePhoneControl,
} from './phone-utils.model';

// The second column keeps a leading plus, the third drops it. The prefixes 00 and 011 become a
// plus, but "001" alone stays. The zero in "(0)" is dropped after +49 and kept after +39.
it.each([
  [' +1 (555) 010-0000', '+15550100000', '15550100000'],
  ['555 010+0000', '5550100000', '5550100000'],
  ['(+49) 30 901820', '+4930901820', '4930901820'],
  ['\u200E+1 555 010 0000', '+15550100000', '15550100000'],
  ['011 44 20 7946 0000', '+442079460000', '442079460000'],
  ['0044 20 7946 0000', '+442079460000', '442079460000'],
  ['+49 (0)30 901820', '+4930901820', '4930901820'],
  ['+39 (0)6 12345678', '+390612345678', '390612345678'],
  ['001', '001', '001'],
  ['+00 44', '+0044', '0044'],
  ['abc', '', ''],
])('normalizes "%s"', (text, phone, digits) => {
  expect(normalizePhone(text)).toBe(phone);
  expect(normalizePhone(text, { omitPlus: true })).toBe(digits);
});

// Three digits pass only as an extension, whose pattern allows no plus, so "+123" fails by
// default. Seven digits are too many for an extension and too few for a full number.
it.each([
  ['123', true, false, true],
  ['+123', false, false, true],
  ['5550100', false, false, true],
  ['+1 555 010 0000', true, true, true],
  ['1234567890123456', false, false, true],
  ['none', false, false, false],
  [null, false, false, false],
])(
  'validates %s as any number, as a full number and with any length',
  (text, any, full, digits) => {
    expect(isValidPhone(text)).toBe(any);
    expect(isValidPhone(text, { onlyFullNumber: true })).toBe(full);
    expect(isValidPhone(text, { ignoreLength: true })).toBe(digits);
  },
);

// A number of 10 digits also gives its first digit to the country code, which leaves three digits
// for the last group.
it.each([
  ['+1 (555) 010-0000', '+1 555 010 0000'],
  ['5550100000', '+5 550 100 000'],
  ['442079460000', '+4 420 794 60000'],
  ['0044 20 7946 0000', '+4 420 794 60000'],
  ['1234567', '1234567'],
  ['1234567890123456', '1234567890123456'],
  ['Anonymous', 'Anonymous'],
])('formats %s as %s', (text, shown) => expect(formatPhone(text)).toBe(shown));

// With the default options, 2 or 3 digits pass as an extension, and 7 pass without a plus.
// Otherwise 10 to 15 digits are needed, so 8 fail.
it.each([
  ['', true],
  ['12', true],
  ['+12', false],
  ['555-0100', true],
  ['+5550100', false],
  ['555 0100 0', false],
  ['555 010 0000', true],
  ['1234567890123456', false],
])('accepts "%s" in a form field: %s', (value, valid) =>
  expect(validatePhoneControl({ value })).toEqual(valid ? null : { phone: true }),
);

// The searched number must end with the stored one. "100000" has only 6 digits, one too few for a
// partial match.
it.each([
  ['finds a number that is stored without the country code', '5550100000', '+1 555 010 0000', true],
  ['finds a number that is stored without the area code', '010-0000', '15550100000', true],
  ["doesn't find a shorter part of the number", '100000', '15550100000', false],
  ["doesn't find a longer number", '+15550100000', '5550100000', false],
  ['finds an extension', '204', '204', true],
  ['finds no contact for an anonymous caller', '', 'Anonymous', false],
])('%s', (_, phone, searched, found) => {
  const channels = [{ email: 'ann@brevane.example' }, { phone }];
  expect(hasContactNumber(channels, searched)).toBe(found);
  // The first channel has only an email, so the match is at position 2.
  expect(resolveContactNumberIndex(channels, searched)).toBe(found ? 2 : undefined);
  // The search set applies the same rule in separate code, so both must agree.
  expect(getNumbersForSearch(searched).has(normalizePhone(phone, { omitPlus: true }))).toBe(found);
});

it('recognizes numbers outside country code 1', () => {
  expect(isOutsideCountryCodeOne({ number: '+44 20 7946 0000' })).toBe(true);
  expect(isOutsideCountryCodeOne('+1 555 010 0000')).toBe(false);
  expect(() => isOutsideCountryCodeOne('  ')).toThrow('invalid phone number value:   ');
});
