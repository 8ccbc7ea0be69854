/*
 * Checks the date rules in two stages: correctNumbers repairs the fields when one is left, and
 * composeDate then builds the final text from all three. Both take the old date as context, here
 * value, whose April 5 fills empty fields and whose time and offset survive into the result.
 */
import { composeDate, correctNumbers, toFullYear } from './date-input.model';

const value = '2023-04-05T09:30:00.000-05:00';

// In the fifth row the empty month falls back to April, so day 31 becomes 30.
it.each([
  ['month', [13, 31, NaN], { month: 12, day: 31 }],
  ['month', [4, 31, 2024], { month: 4, day: 30 }],
  ['month', [2, 29, 2023], { month: 2, day: 29 }],
  ['day', [2, 30, 2023], { day: 29 }],
  ['day', [NaN, 31, NaN], { day: 30 }],
  ['year', [2, 29, 2023], { month: 2, day: 28, year: 2023 }],
  ['year', [2, 29, 24], { month: 2, day: 29, year: 24 }],
] as const)('leaving the %s of %o shows %o', (left, [month, day, year], expected) =>
  expect(correctNumbers(left, { month, day, year }, value)).toEqual(expected),
);

it.each([
  ['month', '[ControlMonth]: Month is NaN'],
  ['day', '[ControlDay]: Day is NaN'],
  ['year', '[ControlYear]: Day is NaN'],
] as const)('throws when the user leaves an empty %s that had no previous value', (left, message) =>
  expect(() => correctNumbers(left, { month: NaN, day: NaN, year: NaN }, null)).toThrow(message),
);

it.each([
  [0, 2000],
  [26, 2026],
  [99, 2099],
  [100, 100],
  [1999, 1999],
  [NaN, NaN],
])('reads the year %d as %d', (typed, year) => expect(toFullYear(typed)).toBe(year));

it('limits the day to its month, and the date to the days of the bounds', () => {
  const bounds = { min: '2023-02-10T23:00:00.000Z', max: '2023-12-01T00:00:00.000Z' };
  const compose = (month: number, day: number) =>
    composeDate({ month, day, year: 2023 }, value, bounds);
  // The bounds compare by day: January 1 becomes February 10 at 09:30, although that is earlier
  // than the time in min.
  expect(compose(2, 29)).toBe('2023-02-28T09:30:00.000-05:00');
  expect(compose(1, 1)).toBe('2023-02-10T09:30:00.000-05:00');
  expect(compose(12, 24)).toBe('2023-12-01T09:30:00.000-05:00');
  expect(compose(NaN, 1)).toBeNull();
});
