/*
 * Validates the names and login domains of invited users, derives logins from names and turns
 * validation errors into texts. The validators store short codes under the keys `domain`,
 * `userName` and `userEmail`, and the two `get…ErrorText` functions look up the messages for them.
 * The synchronous name check and `generateEmail` share one conversion and one pattern, so they
 * agree on which names can become a login.
 */
import type { AbstractControl, ValidationErrors } from '@angular/forms';

/**
 * Only `value` is needed, so the validators accept a real control as well as a plain object.
 */
type TextControl = Pick<AbstractControl<string | null>, 'value'>;

/**
 * Applies to domains and to full names. The message texts repeat the number, so they must change
 * along with it.
 */
const MAX_LENGTH = 60;

type DomainError =
  | 'too-long'
  | 'double-points'
  | 'start-point'
  | 'end-point'
  | 'hyphen-start'
  | 'hyphen-end'
  | 'too-short'
  | 'top-level-domain'
  | 'incorrect-symbols';

/**
 * The `Record` type makes the compiler demand a text for each code in `DomainError`.
 */
export const domainErrorMessages: Readonly<Record<DomainError, string>> = {
  'top-level-domain': 'No more than 1 subdomain',
  'too-long': 'Too long (max 60 chars)',
  'too-short': 'Too short (min 2 chars after ‘.’)',
  'double-points': "No '..' allowed",
  'start-point': "No '.' at start",
  'end-point': "No '.' at end",
  'hyphen-start': "No '-' at start",
  'hyphen-end': "No '-' at end",
  'incorrect-symbols': 'Invalid chars',
};

/**
 * Returns the first error found, so the order decides which message appears. The checks for points
 * must precede the length of the last label: "example.com." ends in an empty label and would
 * otherwise be reported as too short.
 */
function findDomainError(domain: string): DomainError | null {
  const labels = domain.split('.');
  if (domain.length > MAX_LENGTH) return 'too-long';
  if (domain.includes('..')) return 'double-points';
  if (domain.startsWith('.')) return 'start-point';
  if (domain.endsWith('.')) return 'end-point';
  if (domain.startsWith('-')) return 'hyphen-start';
  if (domain.endsWith('-')) return 'hyphen-end';
  // "example" has one label, and "example.c" ends in a label of one character, so both fail here.
  if (labels.length < 2 || (labels.at(-1) ?? '').length < 2) return 'too-short';
  // Three labels are the maximum: "mail.example.com" passes, "a.mail.example.com" has four and
  // fails.
  if (labels.length > 3) return 'top-level-domain';
  return /^[a-z\d][a-z\d.-]+[a-z\d]$/i.test(domain) ? null : 'incorrect-symbols';
}

/** Accepts an empty domain, because `Validators.required` already rejects it. */
export function loginDomainValidator({ value }: TextControl): ValidationErrors | null {
  const domain = value ? findDomainError(value) : null;
  return domain && { domain };
}

/**
 * A class of its own lets `userEmailAsyncValidator` tell an unusable name from a failed lookup.
 */
export class InvalidLocalPartError extends Error {
  override readonly name = 'InvalidLocalPartError';
}

/**
 * Has no capital letters, because it is tested on the lower-case result of `toLocalPart`. An empty
 * text fails too, since at least one character is required.
 */
const localPartPattern = /^[a-z\d!#$%&'*+\-/=?^_`{|}~.]+$/;

/** Turns the name "Nora Lindt" into "nora.lindt". */
const toLocalPart = (name: string): string =>
  name
    .toLowerCase()
    .trim()
    .replace(/\s+/g, '.')
    .replace(/\.+/g, '.')
    .replace(/^\.|\.$/g, '');

/** Turns the name "Nora Lindt" into "nora.lindt@example.com". */
export function generateEmail(name: string, domain: string): string {
  // For "Ana  Maria .Lindt", the spaces first become points, giving "ana.maria..lindt". Then
  // repeated points shrink to one, giving "ana.maria.lindt".
  const localPart = toLocalPart(name);
  if (!localPartPattern.test(localPart)) {
    throw new InvalidLocalPartError(`generateEmail: invalid local part: "${localPart}"`);
  }
  return `${localPart}@${domain}`;
}

/**
 * The last word becomes the last name and the rest the first name. A single word becomes the last
 * name, with an empty first name.
 */
export function splitFullName(name: string): { firstName: string; lastName: string } {
  const pieces = name.trim().split(' ');
  const lastName = pieces.pop() ?? '';
  return { firstName: pieces.join(' '), lastName };
}

type UserNameError = 'only-first-name' | 'too-long' | 'forbidden-symbols';

/**
 * Expects a trimmed name, because an outer space would count as a separator and let a single word
 * pass as two.
 */
function findUserNameError(name: string): UserNameError | null {
  if (name.split(' ').length < 2) return 'only-first-name';
  if (name.length > MAX_LENGTH) return 'too-long';
  // Tests the converted name, so spaces are allowed here although the pattern contains none.
  return localPartPattern.test(toLocalPart(name)) ? null : 'forbidden-symbols';
}

/** Accepts an empty name, because `Validators.required` already rejects it. */
export function userNameValidator({ value }: TextControl): ValidationErrors | null {
  const userName = value ? findUserNameError(value.trim()) : null;
  return userName && { userName };
}

/** Rejects a name if the login generated from it already exists. */
export const userEmailAsyncValidator =
  ({
    domain,
    isUserExists,
  }: {
    /**
     * A function, so each validation uses the domain that is current at that moment.
     */
    domain: () => string;
    isUserExists: (email: string) => Promise<boolean>;
  }) =>
  async ({ value }: TextControl): Promise<ValidationErrors | null> => {
    if (!value) return null;
    try {
      // `generateEmail` throws for a name that can't become a login, so it has to stay inside the
      // `try`.
      const isTaken = await isUserExists(generateEmail(value.trim(), domain()));
      return isTaken ? { userEmail: 'duplicate' } : null;
    } catch (error) {
      // An unusable name is ordinary user input, so it isn't logged.
      if (!(error instanceof InvalidLocalPartError)) {
        // Doesn't log the error itself, because it may contain a URL with the login.
        console.error('userEmailAsyncValidator: the login could not be checked');
      }
      return { userEmail: 'forbidden-symbols' };
    }
  };

/**
 * The value type includes undefined, so a lookup with an unknown code needs a fallback.
 */
const userNameMessages: Readonly<Record<string, string | undefined>> = {
  'only-first-name': 'Enter both First & Last name',
  'forbidden-symbols': 'Invalid chars',
  'too-long': 'Too long (max 60 chars)',
};
const DUPLICATE_MESSAGE = 'User with this name already exists';

/** Names that differ only in case or spaces count as duplicates. */
export const normalizeUserName = (name: string): string =>
  name
    .replace(/\s{2,}/g, ' ')
    .trim()
    .toLowerCase();

/**
 * `duplicates` lists the names that occur more than once in the form. They are normalised like the
 * results of `normalizeUserName`.
 */
export function getUserNameErrorText(
  { value, errors }: Pick<AbstractControl<string | null>, 'value' | 'errors'>,
  duplicates: readonly string[] = [],
): string | null {
  // The order sets the priority: a missing value, then the form of the name, then the login check,
  // then duplicates within the form.
  const { required, userName, userEmail } = errors ?? {};
  if (required) return 'Field required';
  // A code without a text is shown as it is, so the error doesn't disappear.
  if (userName) return userNameMessages[userName] ?? userName;
  if (userEmail === 'duplicate') return DUPLICATE_MESSAGE;
  if (userEmail) return userNameMessages[userEmail] ?? userEmail;
  // Reached only if none of the three errors is set. With "nora lindt" in `duplicates`, the value
  // " Nora  LINDT" is normalised to the same text and gets the message.
  return value && duplicates.includes(normalizeUserName(value)) ? DUPLICATE_MESSAGE : null;
}

/**
 * The missing value comes first. Other error keys than `required` and `domain` give null.
 */
export function getDomainErrorText({
  errors,
}: Pick<AbstractControl<string | null>, 'errors'>): string | null {
  if (errors?.['required']) return 'Field required';
  const error: DomainError | undefined = errors?.['domain'];
  return error ? (domainErrorMessages[error] ?? error) : null;
}
