import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';
import { hasLeadingPlus } from '@bridge/written-phone.model';
import { isExtension, normalizePhone } from '@core/utils/phone-utils.model';

type TextControl = Pick<AbstractControl<string | null>, 'value'>;

export const ExtensionError = {
  Reserved: 'reserved',
  Occupied: 'occupied',
  Format: 'format',
  Required: 'required',
} as const;
export type ExtensionError = (typeof ExtensionError)[keyof typeof ExtensionError];

export const ForwardingPhoneError = {
  Format: 'phone',
  Occupied: 'occupied',
  IsBusinessNumber: 'is-business-number',
  IsInternational: 'is-international',
} as const;
export type ForwardingPhoneError = (typeof ForwardingPhoneError)[keyof typeof ForwardingPhoneError];

export const EmailError = { Occupied: 'occupied', Format: 'email', Required: 'required' } as const;
export type EmailError = (typeof EmailError)[keyof typeof EmailError];

export const extensionErrorMessages: Readonly<Record<ExtensionError, string>> = {
  reserved: 'Numbers like 911, 933 or 211 cannot be used as an extension',
  occupied: 'Extension already taken',
  format: 'Extension must be between 10 and 999',
  required: 'Extension must be between 10 and 999',
};

/** Sorted by priority, because only the message for the first error is shown. */
export const forwardingPhoneErrorMessages: Readonly<Record<ForwardingPhoneError, string>> = {
  phone: 'Number must be between 11 and 15 symbols',
  occupied: 'This phone number already exists on your account',
  'is-business-number': 'You cannot use a business phone number',
  'is-international':
    'International calls are switched off. To enable this option go to the Summary page.',
};

export const emailErrorMessages: Readonly<Record<EmailError, string>> = {
  occupied: 'This email address is already in use',
  email: 'Incorrect email',
  required: 'Email required',
};

/** Wraps a validator so that it ignores leading and trailing spaces, because these aren't saved. */
export const validateTrimmed =
  (validate: ValidatorFn): ValidatorFn =>
  ({ value }) =>
    validate({ value: value?.trim() } as AbstractControl);

/** Returns the text for the first error, in the order of `messages`. */
export function findErrorText(
  errors: ValidationErrors | null,
  messages: Readonly<Record<string, string>>,
): string | null {
  if (!errors) return null;
  const firstError = Object.keys(messages).find((error) => error in errors);
  return firstError ? (messages[firstError] ?? null) : null;
}

/** `ownLogins` are the member's current login and email address. They are always valid. */
export const loginOccupiedValidator =
  (takenLogins: ReadonlySet<string>, ownLogins: readonly string[] = []) =>
  ({ value }: TextControl): ValidationErrors | null =>
    value && !ownLogins.includes(value) && takenLogins.has(value)
      ? { [EmailError.Occupied]: true }
      : null;

export type OccupiedExtensions = {
  /** Short numbers with a special meaning, such as 911. */
  reserved: readonly string[];
  /** The extensions that are already assigned to members. */
  occupied: readonly string[];
};

/** Accepts `ownExtension`, which is the member's current extension. */
export const extensionValidator =
  ({ reserved, occupied }: OccupiedExtensions, ownExtension?: string | null) =>
  ({ value }: TextControl): ValidationErrors | null => {
    if (!value) return null;
    if (!isExtension(value) || hasLeadingPlus(value)) return { [ExtensionError.Format]: true };
    const extension = normalizePhone(value);
    if (extension === ownExtension) return null;
    if (reserved.includes(extension)) return { [ExtensionError.Reserved]: true };
    return occupied.includes(extension) ? { [ExtensionError.Occupied]: true } : null;
  };

const FIRST_PROPOSED_EXTENSION = 100;
const MIN_EXTENSION = 10;
const MAX_EXTENSION = 999;

/** Searches from 100 to 999, then from 10 to 99. Returns null if all extensions are taken. */
export function findFreeExtension({ reserved, occupied }: OccupiedExtensions): string | null {
  const takenExtensions = new Set([...reserved, ...occupied]);
  let extension = FIRST_PROPOSED_EXTENSION;
  do {
    if (!takenExtensions.has(String(extension))) return String(extension);
    extension = extension === MAX_EXTENSION ? MIN_EXTENSION : extension + 1;
  } while (extension !== FIRST_PROPOSED_EXTENSION);
  return null;
}
