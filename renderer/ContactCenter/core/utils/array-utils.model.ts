import { pause } from './async-utils.model';
import { getRandomInt } from './number-utils.model';
import { deepEqual } from './object-utils.model';

export type Difference<K> = { added: K[]; removed: K[] };

export function randomItem<T>(list: readonly T[]): T {
  if (!list.length) throw new Error('array is empty');
  return list[getRandomInt(0, list.length)] as T;
}

function shuffle<T>(list: readonly T[]): T[] {
  const remainingItems = [...list];
  const shuffledItems: T[] = [];
  while (remainingItems.length > 0) {
    const randomIndex = getRandomInt(0, remainingItems.length);
    shuffledItems.push(...remainingItems.splice(randomIndex, 1));
  }
  return shuffledItems;
}

/** Returns some of the elements in random order. Leaves out at least one if there are several. */
export function randomSubset<T>(list: readonly T[]): T[] {
  const maxSize = Math.max(1, list.length - 1);
  const randomSize = 1 + Math.round(Math.random() * (maxSize - 1));
  return shuffle(list).slice(0, randomSize);
}

/** Works like `list.includes`, but accepts a value of a wider type and narrows it. */
export const includes = <T>(list: readonly T[], value: unknown): value is T =>
  (list as readonly unknown[]).includes(value);

export function includesAll<T>(list: readonly T[], values: readonly T[]): boolean {
  const listedValues = new Set(list);
  return values.every((value) => listedValues.has(value));
}

/**
 * Returns each value that occurs more than once. Strings are compared and returned in lower case,
 * unless `caseSensitive` is set.
 */
export function findDuplicates<T>(
  list: readonly T[],
  { caseSensitive = false, trim = false } = {},
): (T | string)[] {
  const normalize = (value: T): T | string => {
    if (typeof value !== 'string') return value;
    const text = trim ? value.trim() : value;
    return caseSensitive ? text : text.toLowerCase();
  };
  const seenValues = new Set<T | string>();
  const duplicates = new Set<T | string>();
  for (const value of list.map(normalize)) {
    if (seenValues.has(value)) duplicates.add(value);
    else seenValues.add(value);
  }
  return [...duplicates];
}

/**
 * Removes duplicates and keeps the first of several equal elements. With a comparator, this is slow
 * for long lists.
 */
export function unique<T>(
  list: readonly T[],
  { comparator }: { comparator?: (a: T, b: T) => boolean } = {},
): T[] {
  if (!comparator) return [...new Set(list)];
  const uniqueItems: T[] = [];
  for (const item of list) {
    const isDuplicate = uniqueItems.some((uniqueItem) => comparator(uniqueItem, item));
    if (!isDuplicate) uniqueItems.push(item);
  }
  return uniqueItems;
}

export const compact = <T>(list: readonly T[]) => list.filter(Boolean) as Truthy<T>[];
type Truthy<T> = Exclude<T, null | undefined | false | 0 | '' | 0n>;

/**
 * Returns a map with an element for each key. If several elements have the same key, the last one
 * is kept.
 */
export const keyBy = <T, K>(list: readonly T[], toKey: (item: T) => K): Map<K, T> =>
  new Map(list.map((item) => [toKey(item), item]));

export const nullArray = (count: number): null[] => Array<null>(count).fill(null);

type ArraysEqualOptions<T> = { ignoreOrder?: boolean; comparator?: (a: T, b: T) => boolean };

/** Compares nested lists recursively, and plain objects by their content. */
export function arraysEqual<T>(
  a: readonly T[],
  b: readonly T[],
  options: ArraysEqualOptions<T> = {},
): boolean {
  if (a.length !== b.length) return false;
  const { ignoreOrder, comparator } = options;
  const isSameItem = (left: T, right: T) => {
    if (comparator) return comparator(left, right);
    if (Array.isArray(left) && Array.isArray(right)) {
      return arraysEqual(left, right, { ignoreOrder });
    }
    return deepEqual(left, right);
  };
  const leftItems = ignoreOrder ? a.toSorted() : a;
  const rightItems = ignoreOrder ? b.toSorted() : b;
  return leftItems.every((item, index) => isSameItem(item, rightItems[index] as T));
}

export function partition<T>(
  list: readonly T[],
  predicate: (item: T) => boolean,
): [passed: T[], failed: T[]] {
  const passed: T[] = [];
  const failed: T[] = [];
  for (const item of list) {
    if (predicate(item)) passed.push(item);
    else failed.push(item);
  }
  return [passed, failed];
}

/**
 * Returns the keys that are only in `next` (added) and those that are only in `previous` (removed).
 * Without `keyPredicate`, compares the elements themselves.
 */
export function diffByKey<T>(previous: readonly T[], next: readonly T[]): Difference<T>;
export function diffByKey<T, K>(
  previous: readonly T[],
  next: readonly T[],
  options: { keyPredicate: (item: T) => K },
): Difference<K>;
export function diffByKey<T>(
  previous: readonly T[],
  next: readonly T[],
  { keyPredicate = (item: T): unknown => item } = {},
): Difference<unknown> {
  const previousKeys = previous.map(keyPredicate);
  const nextKeys = next.map(keyPredicate);
  return {
    added: difference(nextKeys, previousKeys),
    removed: difference(previousKeys, nextKeys),
  };
}

export function difference<T>(list: readonly T[], values: readonly T[]): T[] {
  const excluded = new Set(values);
  return list.filter((item) => !excluded.has(item));
}

export const mapAsync = <T, R>(list: readonly T[], run: (item: T) => Promise<R>): Promise<R[]> =>
  Promise.all(list.map((item) => run(item)));

export async function filterAsync<T>(
  list: readonly T[],
  predicate: (item: T) => Promise<unknown>,
): Promise<T[]> {
  const results = await mapAsync(list, predicate);
  return list.filter((_item, index) => results[index]);
}

/** Handles a list in batches, with pauses, so that a long list doesn't freeze the page. */
export async function processInBatches<T>(
  list: readonly T[],
  handleBatch: (batch: T[]) => Promise<unknown>,
  batchSize = 10,
): Promise<void> {
  if (batchSize <= 0) throw new Error('Batch size must be greater than zero');
  for (let start = 0; start < list.length; start += batchSize) {
    await pause();
    await handleBatch(list.slice(start, start + batchSize));
  }
}
