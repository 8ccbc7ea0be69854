import { countMmsSymbols, countSmsParts, GSM7_ALPHABET } from './message-segments.model';

it.each([
  ['nothing', '', 160, 1],
  ['a full message', 'a'.repeat(160), 0, 1],
  ['one more, in shorter parts', 'a'.repeat(161), 145, 2],
  ['a full last part', 'a'.repeat(306), 0, 2],
  ['the longest text', 'a'.repeat(1836), 0, 12],
  ['a text that is too long', 'a'.repeat(2000), -164, 12],
  ['an accent of the alphabet', 'é'.repeat(804), 114, 6],
  ['an at sign', '@', 69, 1],
  ['a bracket', 'a{b', 67, 1],
  ['an escape', '\u001b', 159, 1],
  ['a full message in wide characters', `€${'a'.repeat(69)}`, 0, 1],
  ['one more of them', `€${'a'.repeat(70)}`, 63, 2],
  ['too many of them', '€'.repeat(805), -1, 12],
  ['an emoji, which is two', `😀${'a'.repeat(68)}`, 0, 1],
])('counts the parts of %s', (_, text, symbolsLeft, partCount) => {
  const isFull = text === '';
  expect(countSmsParts(text, 12)).toEqual({ isFull, symbolsLeft, partCount });
});

it('gives a message with files 1000 characters of any kind', () => {
  expect(GSM7_ALPHABET).toHaveLength(127);
  expect(countMmsSymbols('€'.repeat(1001)).symbolsLeft).toBe(-1);
});
