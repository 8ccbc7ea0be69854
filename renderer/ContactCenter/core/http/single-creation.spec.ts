/*
 * These tests run `SingleCreation` against an in-memory list that stands for the backend. A `send`
 * function can store a record and still fail, which imitates a lost answer. The tests then count
 * sends, loads and stored records to show that no duplicate is created.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { SingleCreation } from './single-creation';

/**
 * A status outside 400 to 499 leaves open whether the write succeeded, so it leads to a check of
 * the stored records.
 */
const lost = new HttpErrorResponse({ status: 504 });
const refused = new HttpErrorResponse({ status: 400 });

function setUp() {
  const stored = [{ id: 'old', name: 'Sold' }];
  // This copy plays the page's store. It doesn't grow when `add` changes `stored`, so new records
  // are missing from it until they are loaded.
  const loadedRecords = [...stored];
  const add = async (name: string) => {
    const id = `new ${stored.length}`;
    stored.push({ id, name });
    return id;
  };
  const loadRecords = vi.fn(async () => stored);
  const creation = new SingleCreation(() => loadedRecords, loadRecords);
  return {
    stored,
    loadRecords,
    add,
    create: (name: string, send: () => Promise<string>) =>
      creation.create(name, send, ({ id }) => id),
  };
}

it('returns the created record even if the answer was lost', async () => {
  const { stored, loadRecords, add, create } = setUp();
  expect(await create('Visit', () => add('Visit'))).toBe('new 1');
  expect(loadRecords).not.toHaveBeenCalled();
  const loseAnswer = async () => {
    await add('Sold');
    throw lost;
  };
  // Two records are now called "Sold". The id `old` was known before the call, so only `new 2`
  // counts as the created one.
  expect(await create('Sold', loseAnswer)).toBe('new 2');
  expect(stored).toHaveLength(3);
});

it("doesn't repeat a creation until it has checked that the record doesn't exist", async () => {
  const { stored, loadRecords, add, create } = setUp();
  const send = vi.fn(async () => {
    await add('Visit');
    throw lost;
  });
  // The first rejection hits the check right after the send, and the second hits the check at the
  // start of the next `create`. The third call loads successfully and finds the record.
  loadRecords.mockRejectedValueOnce(lost).mockRejectedValueOnce(lost);
  await expect(create('Visit', send)).rejects.toBe(lost);
  await expect(create('Visit', send)).rejects.toBe(lost);
  expect(await create('Visit', send)).toBe('new 1');
  expect(send).toHaveBeenCalledTimes(1);
  expect(stored).toHaveLength(2);
});

it('can create a record after the service has refused it or the request was lost', async () => {
  const { loadRecords, add, create } = setUp();
  await expect(create('Visit', () => Promise.reject(refused))).rejects.toBe(refused);
  expect(loadRecords).not.toHaveBeenCalled();
  // Nothing was stored here, so the check finds no record and the original error is rethrown. The
  // next `create` checks once more before it sends.
  await expect(create('Visit', () => Promise.reject(lost))).rejects.toBe(lost);
  expect(await create('Visit', () => add('Visit'))).toBe('new 1');
});
