/*
 * Checks that seconds switch to a larger unit as soon as it fits, and that a started unit counts
 * fully.
 */
import { periodToSeconds, secondsToPeriod } from './period.model';

it.each([
  [59, 59, 'seconds'],
  [61, 2, 'minutes'],
  [3600, 1, 'hours'],
  [86_401, 2, 'days'],
] as const)('rounds %i seconds up to %i %s', (seconds, value, type) =>
  expect(secondsToPeriod(seconds)).toEqual({ type, value }),
);

it('converts a period to seconds', () => {
  expect(periodToSeconds({ type: 'days', value: 2 })).toBe(172_800);
});
