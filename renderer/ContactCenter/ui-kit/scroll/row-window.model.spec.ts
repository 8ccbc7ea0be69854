/*
 * Checks the row window arithmetic on plain numbers, without a layout.
 */
import { addHeights, findRowWindow } from './row-window.model';

/**
 * The bottom edges are 20, 40, 80 and 100.
 */
const ends = addHeights([20, 20, 40, 20]);

// In the middle case, row 0 ends exactly at 20 and is left out, while 50 lies within row 2, so
// `end` is 3.
it.each([
  ['the top', 0, 30, { start: 0, end: 2, above: 0, below: 60 }],
  ['the middle', 20, 50, { start: 1, end: 3, above: 20, below: 20 }],
  ['beyond the end', 90, 500, { start: 3, end: 4, above: 80, below: 0 }],
  [
    'a position that a shortened list no longer has',
    500,
    600,
    { start: 4, end: 4, above: 100, below: 0 },
  ],
])('selects the rows at %s', (_, top, bottom, expected) => {
  expect(findRowWindow(ends, top, bottom)).toEqual(expected);
});

it('selects no rows of an empty list', () => {
  expect(findRowWindow([], 0, 300)).toEqual({ start: 0, end: 0, above: 0, below: 0 });
});
