/*
 * Tests the column functions with two shipped profiles and with short made-up id lists. The
 * dispositions profile provides a single-choice group, and the call-volume profile provides the
 * groups to search and cut as well as the columns that need a time breakdown. The made-up lists
 * keep the expected order readable where only ids matter.
 */
import { getShippedProfile } from '@data/reports/testing/shipped-profiles';
import {
  getColumnChoices,
  isColumnAvailable,
  moveColumn,
  searchColumns,
  takeColumns,
  toggleColumn,
} from './columns-filter.model';

const { reportStructure: dispositions } = getShippedProfile('dispositions');
const { reportStructure: volume } = getShippedProfile('call-volume');

it('replaces the column of a single-choice group, and toggles columns of other groups', () => {
  const [essentials] = getColumnChoices(dispositions);
  if (!essentials) throw new Error('no groups');
  expect(essentials.isSingleChoice).toBe(true);
  // Employee and day are in the same group, so day replaces employee and goes to the front.
  // Connected is outside the group and stays.
  expect(toggleColumn(['employee', 'connected'], 'day', essentials)).toEqual(['day', 'connected']);
  // Only the flag differs. The ids a and b aren't taken from the group, since a multiple-choice
  // toggle doesn't look at its columns.
  const others = { ...essentials, isSingleChoice: false };
  expect(toggleColumn(['a', 'b'], 'a', others)).toEqual(['b']);
  expect(toggleColumn(['b'], 'a', others)).toEqual(['b', 'a']);
});

it('finds columns by name and keeps them in their groups', () => {
  const groups = getColumnChoices(volume);
  // The text is trimmed and lowercased to "internal dyn". Groups without a match disappear, so a
  // single group remains.
  const foundGroups = searchColumns(groups, '  Internal DYN ');
  expect(foundGroups.map(({ columns }) => columns.map(({ id }) => id))).toEqual([
    ['internal-dynamic'],
  ]);
  expect(searchColumns(groups, '')).toEqual(groups);
});

it('takes the first columns from as many groups as needed', () => {
  const groups = getColumnChoices(volume);
  const ids = groups.flatMap(({ columns }) => columns.map(({ id }) => id));
  const taken = takeColumns(groups, 12);
  // Compares the flattened ids, so the test holds wherever the cut falls within a group.
  expect(taken.flatMap(({ columns }) => columns.map(({ id }) => id))).toEqual(ids.slice(0, 12));
  expect(takeColumns(groups, Infinity)).toEqual(groups);
});

// In the first row, a moves from 0 to 2, which orders the movable ids as b, c, a, d. They fill
// positions 1, 3, 4 and 5, while fixed and unknown keep 0 and 2.
it.each([
  ['down', 0, 2, ['fixed', 'b', 'unknown', 'c', 'a', 'd']],
  ['up', 3, 1, ['fixed', 'a', 'unknown', 'd', 'b', 'c']],
  ['nowhere', 1, 1, ['fixed', 'a', 'unknown', 'b', 'c', 'd']],
])(
  'moves a column %s without moving the fixed columns',
  (_, previousIndex, currentIndex, expected) => {
    const selected = ['fixed', 'a', 'unknown', 'b', 'c', 'd'];
    const movable = ['a', 'b', 'c', 'd'];
    expect(moveColumn(selected, movable, { previousIndex, currentIndex })).toEqual(expected);
  },
);

it('offers columns that compare periods only with a time breakdown', () => {
  const isAvailable = (id: string, breakdowns: object) => {
    const column = volume.columns.find((column) => column.id === id);
    return column && isColumnAvailable(column, breakdowns, volume.columns);
  };
  // Employee isn't a time breakdown, so it doesn't help. Adding day as the secondary is enough.
  expect(isAvailable('inbound-dynamic', { primary: 'employee' })).toBe(false);
  expect(isAvailable('inbound-dynamic', { primary: 'employee', secondary: 'day' })).toBe(true);
  expect(isAvailable('inbound', {})).toBe(true);
});
