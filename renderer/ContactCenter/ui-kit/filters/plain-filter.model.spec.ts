/*
 * Checks which items a search finds, and in what order.
 */
import { selectItemsBySearch } from './plain-filter.model';

const items = [
  { id: 'none', value: 'No group', excludeFromSearch: true },
  { id: 'north', value: { main: 'North west', sub: 'Ann Weaver' } },
  { id: 'south', value: 'Southgate' },
];
const plain = { ignoreWhitespace: false, ignoreSub: false };

// Spaces alone normalize to an empty query, which returns even the item excluded from search.
// `northwest` matches `North west` only when whitespace is ignored in both texts.
it.each([
  ['  ', plain, ['none', 'north', 'south']],
  [' WEST ', plain, ['north']],
  ['weaver', plain, ['north']],
  ['weaver', { ...plain, ignoreSub: true }, []],
  ['northwest', plain, []],
  ['northwest', { ...plain, ignoreWhitespace: true }, ['north']],
  ['south gate', { ...plain, ignoreWhitespace: true }, ['south']],
  ['group', plain, []],
])('"%s" with %o finds %o', (text, search, expected) => {
  expect(selectItemsBySearch(items, text, search).map(({ id }) => id)).toEqual(expected);
});
