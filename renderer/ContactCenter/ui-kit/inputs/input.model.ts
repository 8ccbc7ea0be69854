import { maskPhone } from '@core/forms/input-mask.model';
import { formatPhone, isExtension, normalizePhone } from '@core/utils/phone-utils.model';
import { isValidEmail } from '@ui-kit/validators/email.model';

export type InputType =
  'text' | 'number' | 'phone' | 'extension' | 'email' | 'multiline' | 'password';

/** Numbers occur only in a number input, which is null while it is empty. */
export type InputText = string | number | null;

/** Identifies the record that a text belongs to. Null for a field that shows only one record. */
export type RecordId = string | number | null;

/** The inputs that determine whether a typed text is kept. */
export type Edit = { recordId: RecordId; initialText: InputText; isEditing: boolean };

/** Returns whether a typed text stays valid after the inputs have changed. */
export const isSameEdit = (before: Edit, after: Edit): boolean =>
  after.isEditing &&
  before.recordId === after.recordId &&
  (after.recordId !== null || before.initialText === after.initialText);

/** Returns the error of a typed text, or undefined for types without a validation of their own. */
export function findInputError(type: InputType, text: InputText): string | false | undefined {
  const typed = String(text ?? '');
  switch (type) {
    case 'email':
      return isValidEmail(typed) ? false : 'Incorrect email';
    case 'extension':
      return isExtension(typed) ? false : 'Extension should be a number from 10 to 999';
    default:
      return undefined;
  }
}

export function toInitialText(type: InputType, text: InputText | undefined): InputText {
  if (text == null) return '';
  return type === 'phone' ? normalizePhone(String(text)) : text;
}

/** Ignores the formatting of telephone numbers. */
export function isSameInput(type: InputType, a: InputText, b: InputText): boolean {
  const [textA, textB] = [a, b].map((value) => {
    const text = String(value ?? '');
    const isPhone = type === 'phone' || type === 'extension';
    return isPhone ? maskPhone({ text, caret: 0 }).text : text;
  });
  return textA === textB;
}

/** Returns the `size` attribute of a telephone input. */
export const getPhoneInputSize = (text: InputText): number =>
  Math.max(15, formatPhone(String(text ?? '')).length - 2);
