import { maskPhone } from '@core/forms/input-mask.model';
import { formatPhone, isExtension, normalizePhone } from '@core/utils/phone-utils.model';
import { isValidEmail } from '@ui-kit/validators/email.model';

export type InputType =
  'text' | 'number' | 'phone' | 'extension' | 'email' | 'multiline' | 'password';

/** The value of a text input. Only number inputs have numbers, or null while they are empty. */
export type InputText = string | number | null;

/** Identifies the record that a text belongs to. Null for a field that shows only one record. */
export type RecordId = string | number | null;

/** The state that determines whether a typed text is kept. */
export type Edit = { recordId: RecordId; initialText: InputText; isEditing: boolean };

/** Returns whether a typed text may stay in the field when its state changes. */
export const isSameEdit = (previousEdit: Edit, edit: Edit): boolean =>
  edit.isEditing &&
  previousEdit.recordId === edit.recordId &&
  (edit.recordId !== null || previousEdit.initialText === edit.initialText);

/**
 * Returns the error message of a typed text, or false if it is valid. Returns undefined for types that
 * aren't validated here.
 */
export function findInputError(type: InputType, text: InputText): string | false | undefined {
  const typedText = String(text ?? '');
  switch (type) {
    case 'email':
      return isValidEmail(typedText) ? false : 'Incorrect email';
    case 'extension':
      return isExtension(typedText) ? false : 'Extension should be a number from 10 to 999';
    default:
      return undefined;
  }
}

export function toInitialText(type: InputType, text: InputText | undefined): InputText {
  if (text == null) return '';
  return type === 'phone' ? normalizePhone(String(text)) : text;
}

/** Compares two values. The formatting of phone numbers doesn't matter. */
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
