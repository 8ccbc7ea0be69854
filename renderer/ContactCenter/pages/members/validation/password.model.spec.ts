/*
 * Runs a table of sample passwords through the validator and the message lookup together, so each
 * row checks the text a user would read. Separate tests compare old and new passwords and check
 * the make-up and shuffling of generated ones. The generator is random, so its tests rely on exact
 * counts per character class and on many repeated draws.
 */
import {
  differentPasswordsValidator,
  firstPasswordError,
  generatePassword,
  passwordCharClasses,
  passwordErrorMessages,
  passwordValidator,
} from './password.model';

const findError = (value: unknown) => firstPasswordError(passwordValidator({ value }));

// The order of the rules matters: 'a1!' mixes classes but fails on length first. The two repeats
// give 62 and 60 characters, one past the limit and exactly on it.
it.each([
  [null, 'Required'],
  ['a1!', 'At least 6 characters'],
  ['a1'.repeat(31), 'Use 60 characters or fewer for your password'],
  ['abcdef', 'Add a number or special character'],
  ['123456', 'Add a letter or special character'],
  ['!?!?!?', 'Add a number or letter'],
  ['abcdж1', 'Only the latin letters are allowed.'],
  ['abc 12', passwordErrorMessages['invalidChars']],
  ['abc\\12', passwordErrorMessages['invalidChars']],
  ['abc123', null],
  ['a1'.repeat(30), null],
])('%j: %s', (password, expected) => expect(findError(password)).toBe(expected));

it('rejects a new password that is the same as the old one', () => {
  const same = { old_password: 'abc123', new_password: 'abc123' };
  expect(differentPasswordsValidator({ value: same })).toEqual({ equal: true });
  // Two empty fields are equal too, but must not be reported as a repeated password.
  const empty = { old_password: '', new_password: '' };
  expect(differentPasswordsValidator({ value: empty })).toBeNull();
});

it('generates passwords with letters, digits and special characters in random order', () => {
  const { digit, letter, special } = passwordCharClasses;
  const firstCharacters = new Set<string>();
  for (let attempt = 0; attempt < 200; attempt++) {
    const password = generatePassword({ minLength: 20, maxLength: 20, useSpecialSymbols: true });
    const count = (allowed: ReadonlySet<string>) => [...password].filter((c) => allowed.has(c));
    // For length 20: ceil(0.15 * 20) = 3 specials, ceil(0.3 * 17) = 6 digits, and the remaining 11
    // are letters.
    expect([letter, digit, special].map((allowed) => count(allowed).length)).toEqual([11, 6, 3]);
    firstCharacters.add(password.charAt(0));
  }
  for (const kind of [letter, digit, special]) {
    expect([...firstCharacters].some((character) => kind.has(character))).toBe(true);
  }
  // Both counts round up, so a single character is a digit, or a special character when those are
  // enabled.
  const short = { minLength: 1, maxLength: 1 };
  expect(generatePassword({ ...short, useSpecialSymbols: false })).toMatch(/^\d$/);
  expect(special.has(generatePassword({ ...short, useSpecialSymbols: true }))).toBe(true);
});
