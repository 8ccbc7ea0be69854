/*
 * Checks how many SMS parts a text needs and how many characters remain, mainly at the lengths
 * where a new part begins or the limit is reached.
 */
import { countMmsSymbols, countSmsParts, GSM7_ALPHABET } from './message-segments.model';

// For 2000 letters, 14 parts of 153 would be needed, but the limit is 12, so 12 * 153 - 2000
// leaves -164.
it.each([
  ['an empty text', '', 160, 1],
  ['a full message', 'a'.repeat(160), 0, 1],
  ['a text that needs a second part', 'a'.repeat(161), 145, 2],
  ['a full last part', 'a'.repeat(306), 0, 2],
  ['the longest text', 'a'.repeat(1836), 0, 12],
  ['a text that is too long', 'a'.repeat(2000), -164, 12],
  ['an accented letter of the 7-bit alphabet', 'é'.repeat(804), 114, 6],
  ['an "@"', '@', 69, 1],
  ['a bracket', 'a{b', 67, 1],
  ['an escape character', '\u001b', 159, 1],
  ['a full message in wide characters', `€${'a'.repeat(69)}`, 0, 1],
  ['wide characters that need a second part', `€${'a'.repeat(70)}`, 63, 2],
  ['too many wide characters', '€'.repeat(805), -1, 12],
  ['an emoji, which counts as two characters', `😀${'a'.repeat(68)}`, 0, 1],
])('counts the parts of %s', (_, text, symbolsLeft, partCount) => {
  const isFull = text === '';
  expect(countSmsParts(text, 12)).toEqual({ isFull, symbolsLeft, partCount });
});

it('allows 1000 characters of any kind in a message with files', () => {
  expect(GSM7_ALPHABET).toHaveLength(127);
  // The "€" would shorten an SMS, but here it counts as one character like any other.
  expect(countMmsSymbols('€'.repeat(1001)).symbolsLeft).toBe(-1);
});
