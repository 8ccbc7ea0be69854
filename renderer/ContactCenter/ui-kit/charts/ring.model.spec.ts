/*
 * Tests the order and labels of ring slices, and the cases in which there are none.
 */
import { createRing } from './ring.model';

const chart = new Map([
  ['a', 18],
  ['b', 109],
  ['c', 4],
]);

it('sorts the slices, and labels only those that are wide enough', () => {
  const ring = createRing(chart, 200, (a, b) => b.localeCompare(a));
  expect(ring?.total).toBe(131);
  const angles = ring?.slices.map(({ path }) => path);
  // d3 returns slices in input order and sorts only their angles, so both paths belong to `b`,
  // which has moved.
  expect(angles?.[1]).not.toBe(createRing(chart, 200)?.slices[1]?.path);
  // Slice `c` spans about 0.22 radians, less than the 0.26 a label needs.
  expect(ring?.slices.map(({ label }) => !!label)).toEqual([true, true, false]);
});

it('draws an empty ring if all values are 0, and no ring if there is too little space', () => {
  expect(createRing(new Map([['a', 0]]), 200)).toMatchObject({ total: 0, slices: [] });
  expect(createRing(chart, 94)).toBeNull();
});
