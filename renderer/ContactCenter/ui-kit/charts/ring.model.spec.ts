import { createRing } from './ring.model';

const chart = new Map([
  ['a', 18],
  ['b', 109],
  ['c', 4],
]);

it('orders the slices, and writes values where they have room', () => {
  const ring = createRing(chart, 200, (a, b) => b.localeCompare(a));
  expect(ring?.total).toBe(131);
  const angles = ring?.slices.map(({ path }) => path);
  expect(angles?.[1]).not.toBe(createRing(chart, 200)?.slices[1]?.path);
  expect(ring?.slices.map(({ label }) => !!label)).toEqual([true, true, false]);
});

it('is a plain ring without values, and nothing without room', () => {
  expect(createRing(new Map([['a', 0]]), 200)).toMatchObject({ total: 0, slices: [] });
  expect(createRing(chart, 94)).toBeNull();
});
