/*
 * Checks that merging leaves its input alone, and which contents count as a value or as the same
 * keys.
 */
import { deepMerge, hasAnyValue, sameKeys } from './object-utils.model';

it('merges records into a copy, and replaces everything else', () => {
  const target = { a: { b: 1, c: 2 }, list: [1, 2], date: new Date(0) };
  const source = { a: { c: 3 }, list: [3], date: new Date(1) };
  expect(deepMerge(target, source)).toEqual({ a: { b: 1, c: 3 }, list: [3], date: new Date(1) });
  // A shallow copy shares `a` with the target, so writing `c` straight into it would change the
  // target too.
  expect(target.a).toEqual({ b: 1, c: 2 });
});

it.each([
  [undefined, false],
  [{ a: 0, b: { c: '' } }, false],
  [{ a: 0, b: { c: 1 } }, true],
  [{ a: [] }, true],
])('finds whether %j has any value', (record, hasValue) =>
  expect(hasAnyValue(record)).toBe(hasValue),
);

// Only own keys count, in any order: `a: undefined` is still a key.
it.each([
  [
    [
      { a: 1, b: 2 },
      { b: 3, a: undefined },
    ],
    true,
  ],
  [[{ a: 1 }, { a: 1, b: 2 }], false],
  [
    [
      { a: 1, b: 2 },
      { a: 1, c: 2 },
    ],
    false,
  ],
  [[{ a: 1 }, null], false],
])('compares the keys of %j', (records, same) => expect(sameKeys(...records)).toBe(same));
