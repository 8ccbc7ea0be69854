import type { AbstractControl, ValidationErrors } from '@angular/forms';

const specialCharacters = '~`!@#$%^&*()_-+={[}];:\'"|,<.>/?';
const latinLetters = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz';
const digits = '0123456789';

/** The characters that are allowed in a password. */
export const passwordCharClasses = {
  digit: new Set(digits),
  letter: new Set(latinLetters),
  special: new Set(specialCharacters),
} as const;

export const PasswordDiversity = {
  Empty: 'empty',
  Diverse: 'diverse',
  OnlyDigits: 'onlyDigits',
  OnlyLetters: 'onlyLetters',
  OnlySpecial: 'onlySpecial',
} as const;
export type PasswordDiversity = (typeof PasswordDiversity)[keyof typeof PasswordDiversity];

type PasswordCharsCheck = 'allowed' | 'invalidLetters' | 'invalidChars';

export const passwordErrorMessages: Readonly<Record<string, string | undefined>> = {
  empty: 'Required',
  equal: 'The new and old passwords should be different',
  invalidLetters: 'Only the latin letters are allowed.',
  maxLength: 'Use 60 characters or fewer for your password',
  minLength: 'At least 6 characters',
  invalidChars: `Only the following special characters are allowed: ${specialCharacters}`,
  wrong: 'Incorrect password',
};

export const passwordDiversityHints: Readonly<Record<string, string | undefined>> = {
  onlyDigits: 'Add a letter or special character',
  onlyLetters: 'Add a number or special character',
  onlySpecial: 'Add a number or letter',
};

/** The hint below the fields for a new password. */
export const PASSWORD_HINT =
  'At least 6 characters. Use a combination of letters, numbers, and special characters.';

const MIN_LENGTH = 6;
const MAX_LENGTH = 60;

function classifyCharacters(password: string): PasswordCharsCheck {
  const { digit, letter, special } = passwordCharClasses;
  const invalidCharacters = [...password].filter(
    (character) => !digit.has(character) && !letter.has(character) && !special.has(character),
  );
  if (invalidCharacters.length === 0) return 'allowed';
  return invalidCharacters.every((character) => /\p{L}/u.test(character))
    ? 'invalidLetters'
    : 'invalidChars';
}

function findDiversity(password: string): PasswordDiversity {
  if (!password) return PasswordDiversity.Empty;
  const consistsOf = (allowedCharacters: ReadonlySet<string>) =>
    [...password].every((character) => allowedCharacters.has(character));
  if (consistsOf(passwordCharClasses.digit)) return PasswordDiversity.OnlyDigits;
  if (consistsOf(passwordCharClasses.letter)) return PasswordDiversity.OnlyLetters;
  if (consistsOf(passwordCharClasses.special)) return PasswordDiversity.OnlySpecial;
  return PasswordDiversity.Diverse;
}

/** Returns only one error, even if the password breaks several rules. */
export function passwordValidator({
  value,
}: Pick<AbstractControl<unknown>, 'value'>): ValidationErrors | null {
  if (typeof value !== 'string' || !value) return { empty: true };
  if (value.length < MIN_LENGTH) return { minLength: true };
  if (value.length > MAX_LENGTH) return { maxLength: true };
  const check = classifyCharacters(value);
  if (check !== 'allowed') return { [check]: true };
  const diversity = findDiversity(value);
  return diversity === PasswordDiversity.Diverse ? null : { diversity };
}

/**
 * Rejects a new password that is the same as the old one. Used on a form group that contains both.
 */
export function differentPasswordsValidator({
  value,
}: Pick<
  AbstractControl<{ old_password?: string; new_password?: string }>,
  'value'
>): ValidationErrors | null {
  const { old_password: oldPassword, new_password: newPassword } = value;
  return newPassword && oldPassword === newPassword ? { equal: true } : null;
}

export function firstPasswordError(errors: ValidationErrors | null | undefined): string | null {
  for (const [key, value] of Object.entries(errors ?? {})) {
    const message =
      key === 'diversity' ? passwordDiversityHints[value] : passwordErrorMessages[key];
    if (message) return message;
  }
  return null;
}

/** Returns a random integer from 0 to `end` - 1. All results are equally likely. */
function getRandomInt(end: number): number {
  const possibleNumbers = 2 ** 32;
  const lastMultipleOfEnd = possibleNumbers - (possibleNumbers % end);
  const [number = 0] = crypto.getRandomValues(new Uint32Array(1));
  // Draws again for the highest numbers, because they would make low results more likely.
  const mustDrawAgain = number >= lastMultipleOfEnd;
  return mustDrawAgain ? getRandomInt(end) : number % end;
}

const getRandomCharacter = (pool: string): string => pool.charAt(getRandomInt(pool.length));

// The extra quotation mark makes the pool 32 characters long. With a power of two, `getRandomInt`
// never has to draw again.
const specialPool = `${specialCharacters}"`;

type CharacterKind = { pool: string; count: number };

/** Picks a kind of character at random, weighted by how many characters are left of each kind. */
function drawKind(remainingKinds: readonly CharacterKind[], remainingTotal: number) {
  let indexInKind = getRandomInt(remainingTotal);
  for (const kind of remainingKinds) {
    if (indexInKind < kind.count) return kind;
    indexInKind -= kind.count;
  }
  return undefined;
}

export function generatePassword({
  minLength,
  maxLength,
  useSpecialSymbols,
}: {
  minLength: number;
  maxLength: number;
  useSpecialSymbols: boolean;
}): string {
  if (maxLength < minLength) {
    throw new Error('generatePassword: MaxLength cannot be less than MinLength');
  }
  const length = minLength + getRandomInt(maxLength - minLength + 1);
  const specials = useSpecialSymbols ? Math.ceil(0.15 * length) : 0;
  const numbers = Math.ceil(0.3 * Math.max(0, length - specials));
  const remainingKinds = [
    { pool: latinLetters, count: length - specials - numbers },
    { pool: digits, count: numbers },
    { pool: specialPool, count: specials },
  ];
  let password = '';
  for (let remaining = length; remaining > 0; remaining--) {
    const kind = drawKind(remainingKinds, remaining);
    if (!kind) break;
    kind.count -= 1;
    password += getRandomCharacter(kind.pool);
  }
  return password;
}
