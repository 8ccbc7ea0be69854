import type { AbstractControl, ValidationErrors, ValidatorFn } from '@angular/forms';
import { hasLeadingPlus } from '@bridge/written-phone.model';
import { isExtension } from '@core/utils/phone-utils.model';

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

/** The format comes first, since the others say little about a number that is none. */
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

/** Checks a text without the blanks around it, which are not saved. */
export const trimmed =
  (validate: ValidatorFn): ValidatorFn =>
  ({ value }) =>
    validate({ value: value?.trim() } as AbstractControl);

/** Returns the text of the first error, in the order of the messages. */
export function findErrorText(
  errors: ValidationErrors | null,
  messages: Readonly<Record<string, string>>,
): string | null {
  const kind = Object.keys(messages).find((key) => errors && key in errors);
  return kind === undefined ? null : (messages[kind] ?? null);
}

/** The user may keep the own login and address. */
export const loginOccupiedValidator =
  (taken: ReadonlySet<string>, own: readonly string[] = []) =>
  ({ value }: TextControl): ValidationErrors | null =>
    value && !own.includes(value) && taken.has(value) ? { [EmailError.Occupied]: true } : null;

export type OccupiedExtensions = {
  /** Emergency numbers and the like. */
  reserved: readonly string[];
  /** Other members have these. */
  occupied: readonly string[];
};

/** The user may keep the own extension. */
export const extensionValidator =
  ({ reserved, occupied }: OccupiedExtensions, own?: string | null) =>
  ({ value }: TextControl): ValidationErrors | null => {
    if (!value) return null;
    if (!isExtension(value) || hasLeadingPlus(value)) return { [ExtensionError.Format]: true };
    if (value === own) return null;
    if (reserved.includes(value)) return { [ExtensionError.Reserved]: true };
    return occupied.includes(value) ? { [ExtensionError.Occupied]: true } : null;
  };

const FIRST_PROPOSED = 100;
const FIRST = 10;
const END = 1000;

/** Goes on below 100 after 999. Returns null when all are taken. */
export function findFreeExtension({ reserved, occupied }: OccupiedExtensions): string | null {
  const taken = new Set([...reserved, ...occupied]);
  for (let offset = 0; offset < END - FIRST; offset++) {
    const extension = FIRST + ((FIRST_PROPOSED - FIRST + offset) % (END - FIRST));
    if (!taken.has(String(extension))) return String(extension);
  }
  return null;
}
