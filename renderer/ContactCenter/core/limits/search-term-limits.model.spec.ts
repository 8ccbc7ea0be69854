/*
 * Checks the hints on both sides of each length limit, including singular and plural.
 */
import { validateSearchTerm } from './search-term-limits.model';

it.each([
  [0, 'Type 3 more characters'],
  [2, 'Type 1 more character'],
  [3, null],
  [199, null],
  [200, 'Search can’t exceed 200 characters'],
])('returns for a term of %i characters: %s', (length, hint) =>
  expect(validateSearchTerm('a'.repeat(length))).toBe(hint),
);
