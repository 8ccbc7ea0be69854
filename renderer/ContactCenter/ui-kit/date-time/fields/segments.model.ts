/** Describes the field for one part of a date or time, for example for the month. */
export type Segment = {
  name: string;
  /** Both the `id-test` attribute and the class name of the field. */
  testId: string;
  label: string;
  /** Shown in the tooltip, for example "mm". */
  hint: string;
  placeholder?: string;
  /** The number of digits. */
  length: number;
};

/** Returns the text that a field shows after typing, and whether the field is full. */
export function readTyped(text: string, length: number): { text: string; isFilled: boolean } {
  const value = Number.parseInt(text, 10);
  if (Number.isNaN(value)) return { text: '', isFilled: false };
  const isPlain = text === String(value).padStart(text.length, '0');
  const digits = isPlain ? text : String(value);
  if (digits.length <= length) return { text: digits, isFilled: digits.length === length };
  // Typing a digit into a full field starts a new number. If the user pastes a long number, the
  // field keeps only the last digits.
  const rest = digits.length < 2 * length ? digits.slice(-1) : digits.slice(-length);
  return { text: rest, isFilled: false };
}
