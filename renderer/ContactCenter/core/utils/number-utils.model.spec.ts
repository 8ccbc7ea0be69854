/*
 * Checks the steps of the rounding at and just past their bounds, and that a missing number counts
 * as 0 in `limit` but gives null in `clampValue`.
 */
import { clampValue, limit, roundUp } from './number-utils.model';

it.each([
  [0, 10],
  [10, 10],
  [11, 50],
  [51, 100],
  [101, 500],
  [2345, 5000],
])('rounds %i up to %i', (value, bound) => expect(roundUp(value)).toBe(bound));

it('limits a number to a range', () => {
  expect([5, 15, 25, null].map((value) => limit(value, { min: 10, max: 20 }))).toEqual([
    10, 15, 20, 10,
  ]);
  expect([clampValue(5, 10), clampValue(5, null, 3), clampValue(NaN, 10)]).toEqual([10, 3, null]);
});
