import { cutToMatch, transformSwapText, transformText } from './search-highlight.model';

/** Brackets are easier to read than spans. */
const shorten = (markup: string) =>
  markup.replaceAll('<span class="text-highlight-search">', '[').replaceAll('</span>', ']');

it.each([
  ['keeps the case of the text', 'Green Valley', 'va', 'Green [Va]lley'],
  ['ignores blanks around the query', 'Green Valley', ' gr ', '[Gr]een Valley'],
  ['takes a run of blanks for one', 'a b', 'a  b', '[a b]'],
  ['takes symbols as they are', 'Why? (1+1)', '? (1+', 'Why[? (1+]1)'],
  ['crosses the blanks of a number', '555 123 4567', '5551', '[555 1]23 4567'],
  ['takes the digits of a typed number', '+1 555 123 4567', '(555) 123-4', '+1 [555 123 4]567'],
  ['crosses nothing else in a number', '+1 (555) 123-4567', '5551', '+1 (555) 123-4567'],
  ['writes data as text', 'R&D <b>', '<b', 'R&amp;D [&lt;b]&gt;'],
  ['writes data as text without a match', '<b>', 'x', '&lt;b&gt;'],
  ['finds nothing for a blank query', 'Green Valley', ' ', 'Green Valley'],
])('%s', (_, text, query, expected) => {
  expect(shorten(transformText(text, query))).toBe(expected);
});

it.each([
  ['valley green', '[Green] [Valley]'],
  ['gr nobody', '[Gr]een Valley'],
  ['e val', 'Gr[e]en Vall[e]y'], // the first piece of the query takes the word
  ['valley', 'Green [Valley]'],
])('highlights the words of "%s" wherever they stand', (query, expected) => {
  expect(shorten(transformSwapText('Green Valley', query))).toBe(expected);
});

it.each([
  [
    'a line that fits',
    'd',
    { contentWidth: 100, markLeft: 80, markRight: 90 },
    'abcdefghij0123456789',
  ],
  ['a match in the first half', 'd', { markLeft: 30, markRight: 40 }, 'abcdefghij0123456789'],
  ['a match near the end', '7', { markLeft: 170, markRight: 180 }, '…6789'],
  ['a match in the middle', 'j', { markLeft: 90, markRight: 100 }, '…fghij0123456789'],
  ['a match as long as the box', 'fghij01', { markLeft: 50, markRight: 120 }, 'fghij0123456789'],
  ['a match that is longer than the tail', '45678', { markLeft: 140, markRight: 190 }, '…456789'],
])('cuts %s to what shows the match', (_, query, line, expected) => {
  const text = 'abcdefghij0123456789';
  expect(cutToMatch(text, query, { width: 100, contentWidth: 200, ...line })).toBe(expected);
});
