/*
 * Checks the messages for extensions, the search for a free extension and the check for occupied
 * logins. Validator results pass through the message lookup, so the extension table compares final
 * texts.
 */
import {
  extensionErrorMessages,
  extensionValidator,
  findErrorText,
  findFreeExtension,
  loginOccupiedValidator,
} from './profile-errors.model';

const extensions = { reserved: ['211', '911'], occupied: ['100', '101'] };

it.each([
  ['05', null],
  ['102', null],
  ['1000', 'Extension must be between 10 and 999'],
  ['5', 'Extension must be between 10 and 999'],
  ['+12', 'Extension must be between 10 and 999'],
  ['911', 'Numbers like 911, 933 or 211 cannot be used as an extension'],
  ['100', 'Extension already taken'],
  ['1 00', 'Extension already taken'],
  ['101', null], // The member's own extension
])('the extension %s: %s', (extension, expected) => {
  // '101' is passed as the member's own extension, so it is accepted although it is in the
  // occupied list. '1 00' is normalized to '100' before the lookup, so it counts as taken.
  const errors = extensionValidator(extensions, '101')({ value: extension });
  expect(findErrorText(errors, extensionErrorMessages)).toBe(expected);
});

it('finds the first free extension from 100 to 999, then from 10 to 99, or none', () => {
  // `end` is excluded: range(100, 1000) yields '100' to '999'.
  const range = (start: number, end: number) =>
    Array.from({ length: end - start }, (_, index) => String(start + index));
  expect(findFreeExtension({ reserved: ['102'], occupied: ['100', '101'] })).toBe('103');
  // With 100 to 999 taken, the search wraps from 999 to 10.
  expect(findFreeExtension({ reserved: [], occupied: range(100, 1000) })).toBe('10');
  expect(findFreeExtension({ reserved: [], occupied: range(10, 1000) })).toBeNull();
});

it("accepts a member's own email address, but not the address of another member", () => {
  const validate = loginOccupiedValidator(new Set(['a@b.com', 'c@d.com']), ['a@b.com']);
  const check = (value: string) => validate({ value: value });
  expect(['a@b.com', '', 'e@f.com'].map(check)).toEqual([null, null, null]);
  expect(check('c@d.com')).toEqual({ occupied: true });
});
