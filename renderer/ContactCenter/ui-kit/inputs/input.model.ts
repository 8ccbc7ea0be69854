import { maskPhone } from '@core/forms/input-mask.model';
import { formatPhone, isExtension, normalizePhone } from '@core/utils/phone-utils.model';
import { isValidEmail } from '@ui-kit/validators/email.model';

export type InputType =
  'text' | 'number' | 'phone' | 'extension' | 'email' | 'multiline' | 'password';

/** The value of a text input. Number inputs have a number, or null while they are empty. */
export type InputText = string | number | null;

/**
 * The id of the record that the text belongs to, for example of a contact. Null if the field always
 * shows the same record.
 */
export type RecordId = string | number | null;

export type Edit = { recordId: RecordId; savedText: InputText; isEditing: boolean };

/**
 * Returns whether the user is still editing the same text. If so, the field keeps the typed text.
 */
export const isSameEdit = (previousEdit: Edit, edit: Edit): boolean =>
  edit.isEditing &&
  previousEdit.recordId === edit.recordId &&
  (edit.recordId !== null || previousEdit.savedText === edit.savedText);

/** Returns the error message for the typed text, or false if the text is valid. */
export function findInputError(type: 'email' | 'extension', text: InputText): string | false {
  const typedText = String(text ?? '');
  switch (type) {
    case 'email':
      return isValidEmail(typedText) ? false : 'Incorrect email';
    case 'extension':
      return isExtension(typedText) ? false : 'Extension should be a number from 10 to 999';
  }
}

export function toSavedText(type: InputType, text: InputText | undefined): InputText {
  if (text == null) return '';
  return type === 'phone' ? normalizePhone(String(text)) : text;
}

/** Compares two values, ignoring the formatting of phone numbers. */
export function isSameInput(type: InputType, textA: InputText, textB: InputText): boolean {
  const isPhone = type === 'phone' || type === 'extension';
  const normalize = (inputText: InputText) => {
    const text = String(inputText ?? '');
    return isPhone ? maskPhone({ text, caret: 0 }).text : text;
  };
  return normalize(textA) === normalize(textB);
}

/** Returns the `size` attribute for a phone number input. */
export const getPhoneInputSize = (text: InputText): number =>
  Math.max(15, formatPhone(String(text ?? '')).length - 2);
