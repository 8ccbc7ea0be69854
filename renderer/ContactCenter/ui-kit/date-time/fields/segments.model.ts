/** One of the small fields that a date or a time is typed into. */
export type Segment = {
  name: string;
  /** Also the name of its class. */
  testId: string;
  label: string;
  /** Such as "mm", for the tooltip. */
  hint: string;
  placeholder?: string;
  /** How many digits fill it. */
  length: number;
};

/** What a field shows once something was typed, and whether that fills it. */
export function readTyped(text: string, length: number): { text: string; isFilled: boolean } {
  const value = Number.parseInt(text, 10);
  if (Number.isNaN(value)) return { text: '', isFilled: false };
  const isPlain = text === String(value).padStart(text.length, '0');
  const digits = isPlain ? text : String(value);
  if (digits.length <= length) return { text: digits, isFilled: digits.length === length };
  // One digit more begins the field anew; a pasted text leaves its end.
  const rest = digits.length < 2 * length ? digits.slice(-1) : digits.slice(-length);
  return { text: rest, isFilled: false };
}
