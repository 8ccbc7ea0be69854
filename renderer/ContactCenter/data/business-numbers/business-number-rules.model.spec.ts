/*
 * Checks which deletions are listed and which numbers a set of users may call from. The numbers
 * carry just the fields that these rules read.
 */
import { filterNumbersByAccess, listLatestDeletions } from './business-number-rules.model';
import type { BusinessNumber } from './business-number.model';

const number = (digits: string, whenDeleted?: string) =>
  ({ number: digits, whenDeleted }) as BusinessNumber;

// Number 1 has two deletions. The later one replaces the earlier one but keeps its place, so 1
// still comes before 3.
it('lists each deleted number once with its last deletion, and leaves out numbers that are active again', () => {
  const deleted = [
    number('1', '2026-01-01'),
    number('2', '2026-01-01'),
    number('3', '2026-01-01'),
    number('1', '2026-02-01'),
  ];
  expect(listLatestDeletions(deleted, (active) => active === '2')).toEqual([
    number('1', '2026-02-01'),
    number('3', '2026-01-01'),
  ]);
});

// The access settings hold the number without a plus, yet it has to match "+15550100001". One user
// with full access is enough to get all numbers.
it('returns the numbers from the access settings, or all numbers for a user with full access', () => {
  const numbers = [number('+15550100000'), number('+15550100001')];
  const access = (all: boolean, ...calls: string[]) => ({
    userGuid: 'ann',
    access_settings: { all, calls: calls.map((call) => ({ number: call })), messages: [] },
  });
  expect(filterNumbersByAccess([access(false, '15550100001')], numbers)).toEqual([numbers[1]]);
  expect(filterNumbersByAccess([access(false), access(true)], numbers)).toEqual(numbers);
  expect(filterNumbersByAccess([], numbers)).toEqual([]);
});
