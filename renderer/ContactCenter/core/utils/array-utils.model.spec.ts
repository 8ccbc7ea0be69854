/*
 * Tests the list helpers with small literal lists. The random helper is checked by the sizes it
 * produces over many runs, and the asynchronous helpers by recording when their callbacks start.
 */
import {
  arraysEqual,
  diffByKey,
  filterAsync,
  findDuplicates,
  processInBatches,
  randomSubset,
} from './array-utils.model';

it.each([
  [['A', 'b', 'a', 'a'], {}, ['a']],
  [['A', 'b', 'a'], { caseSensitive: true }, []],
  [['b ', 'a', 'a', 'b'], { trim: true }, ['a', 'b']],
])('finds the duplicates of %j with %j', (list, options, duplicates) =>
  expect(findDuplicates(list, options)).toEqual(duplicates),
);

it('returns the added and the removed keys', () => {
  expect(diffByKey([1, 2], [2, 3])).toEqual({ added: [3], removed: [1] });
  const [ann, bob] = [{ id: 'ann' }, { id: 'bob' }];
  const byId = { keyPredicate: ({ id }: { id: string }) => id };
  // The copy of `ann` is a different object, so it would count as both added and removed if the
  // elements themselves were compared.
  expect(diffByKey([ann], [bob, { ...ann }], byId)).toEqual({ added: ['bob'], removed: [] });
});

// The last two columns are the results with and without regard to order. The last case shows that
// `ignoreOrder` also applies to nested lists.
it.each([
  [[1, 2], [2, 1], false, true],
  [[1, 2], [1, 2, 2], false, false],
  [[{ a: [1] }], [{ a: [1] }], true, true],
  [[{ a: [1] }], [{ a: [2] }], false, false],
  [[[1, 2]], [[2, 1]], false, true],
])(
  'compares %j with %j, with and without regard to their order',
  (a: unknown[], b: unknown[], ordered, anyOrder) => {
    expect(arraysEqual(a, b)).toBe(ordered);
    expect(arraysEqual(a, b, { ignoreOrder: true })).toBe(anyOrder);
  },
);

it('returns a random subset that is smaller than the list, but never empty', () => {
  // For four elements, the size is 1 + round(random * 2), which gives 1, 2 or 3. With 200 runs, it
  // is practically impossible that one of these sizes doesn't occur.
  const sizes = Array.from({ length: 200 }, () => randomSubset([1, 2, 3, 4]).length);
  expect([...new Set(sizes)].sort()).toEqual([1, 2, 3]);
  expect(randomSubset([1])).toEqual([1]);
});

it('runs the asynchronous predicates of a filter at the same time', async () => {
  const starts: number[] = [];
  const isOdd = async (value: number) => {
    starts.push(value);
    await Promise.resolve();
    // The count is read after the `await`. If the predicates ran one after another, it would be 1
    // for the first element, which would then be dropped.
    return starts.length === 3 && value % 2;
  };
  expect(await filterAsync([1, 2, 3], isOdd)).toEqual([1, 3]);
});

describe('processInBatches', () => {
  it('handles one batch after another, and stops after a failure', async () => {
    const batches: number[][] = [];
    const handle = async (batch: number[]) => {
      batches.push(batch);
      if (batches.length === 2) throw new Error('full');
    };
    await expect(processInBatches([1, 2, 3, 4, 5], handle, 2)).rejects.toThrow('full');
    // The failure in the second batch keeps the last batch, `[5]`, from starting.
    expect(batches).toEqual([[1, 2], [3, 4]]); // prettier-ignore
  });

  it('rejects a batch size of zero', async () => {
    const run = processInBatches([1], async () => {}, 0);
    await expect(run).rejects.toThrow('Batch size must be greater than zero');
  });
});
