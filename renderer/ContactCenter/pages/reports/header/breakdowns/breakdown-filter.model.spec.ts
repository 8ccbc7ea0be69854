/*
 * Tests the rules for breakdown pairs against the shipped call-volume profile, so the expected
 * ids, group names and counts depend on its data. A helper builds the list for one rank and picks
 * a single choice from it. The tables then check whether that choice is blocked and why, and
 * further tests cover the pair functions and the title.
 */
import type { BreakdownPair } from '@data/reports/report.model';
import { getShippedProfile } from '@data/reports/testing/shipped-profiles';
import {
  type BreakdownRank,
  canSwap,
  choosePrimary,
  describePair,
  getBreakdownChoices,
} from './breakdown-filter.model';

const { groups, breakdowns } = getShippedProfile('call-volume').reportStructure;
if (!breakdowns) throw new Error('no breakdowns');

/**
 * An undefined id finds the choice "None". A breakdown that isn't offered gives undefined, which
 * fails the check of isDisabled in the table below.
 */
const findChoice = (rank: BreakdownRank, id: string | undefined, pair: BreakdownPair, days = 7) =>
  getBreakdownChoices(rank, pair, { groups, breakdowns, periodInDays: days })
    .flatMap(({ choices }) => choices)
    .find((choice) => choice.id === id);

const same = 'The primary and secondary breakdowns cannot be the same.';

// The first two rows pin the edge of the limit for hour: 30 days are still allowed, 31 are not. A
// null obstacle means that the choice is enabled.
it.each<[BreakdownRank, string | undefined, BreakdownPair, number, string | null]>([
  ['primary', 'hour', { primary: 'employee' }, 30, null],
  ['primary', 'hour', { primary: 'employee' }, 31, 'within 30 days'],
  ['primary', 'day', { primary: 'employee', secondary: 'day' }, 7, same],
  ['primary', undefined, { primary: 'employee' }, 7, null],
  ['secondary', 'day', { primary: 'employee' }, 7, null],
  ['secondary', 'employee', { primary: 'employee' }, 7, same],
  ['secondary', 'week', { primary: 'hour' }, 7, 'Use other available options instead.'],
  ['secondary', 'day', {}, 7, 'With None as the primary breakdown'],
])(
  'the %s breakdown %s with %o over %i days is blocked by: %s',
  (rank, id, pair, days, obstacle) => {
    const choice = findChoice(rank, id, pair, days);
    expect(choice?.isDisabled).toBe(obstacle !== null);
    if (obstacle) expect(choice?.tooltip).toContain(obstacle);
  },
);

it('offers all breakdowns and “None” in both lists', () => {
  for (const rank of ['primary', 'secondary'] as const) {
    const lists = getBreakdownChoices(rank, {}, { groups, breakdowns, periodInDays: null });
    // The 5 includes "None", so the first group has four breakdowns of its own. The second group
    // has seven and no "None".
    expect(lists.map(({ name, choices }) => [name, choices.length])).toEqual([
      ['Essentials', 5],
      ['Time breakdowns', 7],
    ]);
  }
  expect(findChoice('secondary', undefined, {})?.isDisabled).toBe(true);
});

it('allows only valid pairs of breakdowns', () => {
  // The result also has the key secondary with the value undefined, which toEqual ignores.
  expect(choosePrimary('hour', { secondary: 'week' }, breakdowns)).toEqual({ primary: 'hour' });
  const pair = { primary: 'week', secondary: 'hour' };
  expect(choosePrimary('week', { secondary: 'hour' }, breakdowns)).toEqual(pair);
  expect(choosePrimary(undefined, pair, breakdowns)).toEqual({});
  expect(canSwap({ primary: 'employee', secondary: 'week' }, breakdowns)).toBe(true);
  // Day with hour may be a valid pair, but the swap needs hour as the primary with day as the
  // secondary.
  expect(canSwap({ primary: 'day', secondary: 'hour' }, breakdowns)).toBe(false);
  expect(canSwap({ primary: 'employee' }, breakdowns)).toBe(false);
});

// The default here is employee alone, so the first row has no title of its own. The empty pair
// differs from that default and is named.
it.each<[BreakdownPair, string | null]>([
  [{ primary: 'employee' }, null],
  [{ primary: 'employee', secondary: 'day' }, 'Employee, Day'],
  [{}, 'None'],
])('describes %o', (pair, title) => {
  expect(describePair(pair, { primary: 'employee' }, groups)).toBe(title);
});
