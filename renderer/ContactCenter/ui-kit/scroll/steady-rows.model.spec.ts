import { findMove } from './steady-rows.model';

it.each([
  ['nothing has changed', 'abcde', 0],
  ['two have come above', 'xyabcde', 2],
  ['one above is gone', 'bcde', -1],
  ['it is gone', 'abde', null],
])('tells how far a row has moved when %s', (_, rows, expected) =>
  expect(findMove([...rows], 2, (row) => row === 'c')).toBe(expected),
);
