import { maskPhone } from '@core/forms/input-mask.model';
import { formatPhone, isExtension, normalizePhone } from '@core/utils/phone-utils.model';
import { isValidEmail } from '@ui-kit/validators/email.model';

export type InputType =
  'text' | 'number' | 'phone' | 'extension' | 'email' | 'multiline' | 'password';

/** Only a number input holds numbers, and null while it is empty. */
export type InputText = string | number | null;

/** Tells the texts of different records apart. Null for a field that always shows the same one. */
export type RecordId = string | number | null;

/** What the typed text starts from. */
export type Edit = { recordId: RecordId; initialText: InputText; isEditing: boolean };

/** Whether what was typed before a change of the inputs still belongs into the field after it. */
export const isSameEdit = (before: Edit, after: Edit): boolean =>
  after.isEditing &&
  before.recordId === after.recordId &&
  (after.recordId !== null || before.initialText === after.initialText);

/** What is wrong with a typed text. Undefined for types that leave the error to their owner. */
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

/** Telephone inputs group the digits that they are given, which is no change. */
export function isSameInput(type: InputType, a: InputText, b: InputText): boolean {
  const [textA, textB] = [a, b].map((value) => {
    const text = String(value ?? '');
    const isPhone = type === 'phone' || type === 'extension';
    return isPhone ? maskPhone({ text, caret: 0 }).text : text;
  });
  return textA === textB;
}

/** How many characters wide a telephone input is, which the digits don't fill. */
export const getPhoneInputSize = (text: InputText): number =>
  Math.max(15, formatPhone(String(text ?? '')).length - 2);
