/*
 * Checks findMove for the row 'c', formerly at index 2, in lists that changed around it or lost
 * it.
 */
import { findMove } from './steady-rows.model';

it.each([
  ['nothing has changed', 'abcde', 0],
  ['two rows were added above', 'xyabcde', 2],
  ['a row above was removed', 'bcde', -1],
  ['the row itself was removed', 'abde', null],
])('finds out how far a row has moved when %s', (_, rows, expected) =>
  expect(findMove([...rows], 2, (row) => row === 'c')).toBe(expected),
);
