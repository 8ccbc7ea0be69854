/*
 * Checks the markup from transformText and transformSwapText, and the place where cutToMatch
 * shortens a line. The markup cases go through shorten, so brackets stand for the highlight span
 * while escaped characters stay visible. The cutting cases pass in pixel measurements directly, so
 * they need no rendered element.
 */
import { cutToMatch, transformSwapText, transformText } from './search-highlight.model';

/** Marks the highlights with brackets, so that the expected results are easier to read. */
const shorten = (markup: string) =>
  markup.replaceAll('<span class="text-highlight-search">', '[').replaceAll('</span>', ']');

// The phone number in another format is not found as typed, so the search is repeated with the
// digits 5551234, between which the text may have spaces.
it.each([
  ['keeps the case of the text', 'Green Valley', 'va', 'Green [Va]lley'],
  ['ignores spaces around the query', 'Green Valley', ' gr ', '[Gr]een Valley'],
  ['treats several spaces as one', 'a b', 'a  b', '[a b]'],
  ['finds special characters', 'Why? (1+1)', '? (1+', 'Why[? (1+]1)'],
  ['ignores the spaces in a phone number', '555 123 4567', '5551', '[555 1]23 4567'],
  ['finds a phone number in another format', '+1 555 123 4567', '(555) 123-4', '+1 [555 123 4]567'],
  [
    'ignores no other characters in a phone number',
    '+1 (555) 123-4567',
    '5551',
    '+1 (555) 123-4567',
  ],
  ['escapes HTML', 'R&D <b>', '<b', 'R&amp;D [&lt;b]&gt;'],
  ['escapes HTML without a match', '<b>', 'x', '&lt;b&gt;'],
  ['finds nothing for a blank query', 'Green Valley', ' ', 'Green Valley'],
])('%s', (_, text, query, expected) => {
  expect(shorten(transformText(text, query))).toBe(expected);
});

it.each([
  ['valley green', '[Green] [Valley]'],
  ['gr nobody', '[Gr]een Valley'],
  // In each word, only the first matching part of the query is highlighted.
  ['e val', 'Gr[e]en Vall[e]y'],
  ['valley', 'Green [Valley]'],
])('highlights the words of "%s" in any order', (query, expected) => {
  expect(shorten(transformSwapText('Green Valley', query))).toBe(expected);
});

it.each([
  [
    'a line that fits',
    'd',
    { contentWidth: 100, highlightLeft: 80, highlightRight: 90 },
    'abcdefghij0123456789',
  ],
  [
    'a match in the first half',
    'd',
    { highlightLeft: 30, highlightRight: 40 },
    'abcdefghij0123456789',
  ],
  ['a match near the end', '7', { highlightLeft: 170, highlightRight: 180 }, '…6789'],
  ['a match in the middle', 'j', { highlightLeft: 90, highlightRight: 100 }, '…fghij0123456789'],
  [
    'a match as long as the box',
    'fghij01',
    { highlightLeft: 50, highlightRight: 120 },
    'fghij0123456789',
  ],
  [
    'a match that is longer than the tail',
    '45678',
    { highlightLeft: 140, highlightRight: 190 },
    '…456789',
  ],
])('shortens %s so that the match is visible', (_, query, line, expected) => {
  const text = 'abcdefghij0123456789';
  // With 20 characters in 200 px, a character takes 10 px and the box fits 10 - 3 = 7. The match
  // near the end therefore gives a start of 20 - (7 - 3) = 16, and the one in the middle (100 -
  // 50) / 10 = 5.
  expect(cutToMatch(text, query, { width: 100, contentWidth: 200, ...line })).toBe(expected);
});
