import { pause } from './async-utils.model';
import { getRandomInt } from './number-utils.model';
import { deepEqual } from './object-utils.model';

export type Difference<K> = { added: K[]; removed: K[] };

export function randomItem<T>(list: readonly T[]): T {
  if (!list.length) throw new Error('array is empty');
  return list[getRandomInt(0, list.length)] as T;
}

/**
 * Returns a random, shuffled part of the list. If the list has two or more elements, at least one of them
 * is missing.
 */
export function randomSubset<T>(list: readonly T[]): T[] {
  const shuffled = [...list];
  for (let lastIndex = shuffled.length - 1; lastIndex > 0; lastIndex--) {
    const otherIndex = getRandomInt(0, lastIndex + 1);
    [shuffled[lastIndex], shuffled[otherIndex]] = [
      shuffled[otherIndex] as T,
      shuffled[lastIndex] as T,
    ];
  }
  return shuffled.slice(0, 1 + Math.round(Math.random() * Math.max(0, list.length - 2)));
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
  const seenValues = new Set<T | string>();
  const duplicates = new Set<T | string>();
  for (const value of list) {
    let normalizedValue: T | string = value;
    if (typeof normalizedValue === 'string' && trim) normalizedValue = normalizedValue.trim();
    if (typeof normalizedValue === 'string' && !caseSensitive)
      normalizedValue = normalizedValue.toLowerCase();
    (seenValues.has(normalizedValue) ? duplicates : seenValues).add(normalizedValue);
  }
  return [...duplicates];
}

/**
 * Removes duplicates and keeps the first of several equal elements. With a
 * comparator, this is slow for long lists.
 */
export function unique<T>(
  list: readonly T[],
  { comparator }: { comparator?: (a: T, b: T) => boolean } = {},
): T[] {
  if (!comparator) return [...new Set(list)];
  const uniqueItems: T[] = [];
  for (const item of list) {
    if (!uniqueItems.some((other) => comparator(other, item))) uniqueItems.push(item);
  }
  return uniqueItems;
}

export const compact = <T>(list: readonly T[]) => list.filter(Boolean) as Truthy<T>[];
type Truthy<T> = Exclude<T, null | undefined | false | 0 | '' | 0n>;

/**
 * Returns a map with an element for each key. If several elements have the
 * same key, the last one is kept.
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
  const equal = (x: T, y: T) => {
    if (comparator) return comparator(x, y);
    return Array.isArray(x) && Array.isArray(y)
      ? arraysEqual(x, y, { ignoreOrder })
      : deepEqual(x, y);
  };
  const [left, right] = ignoreOrder ? [a.toSorted(), b.toSorted()] : [a, b];
  return left.every((item, index) => equal(item, right[index] as T));
}

export function partition<T>(
  list: readonly T[],
  predicate: (item: T) => boolean,
): [passed: T[], failed: T[]] {
  const passed: T[] = [];
  const failed: T[] = [];
  for (const item of list) (predicate(item) ? passed : failed).push(item);
  return [passed, failed];
}

/**
 * Returns the keys that were added and removed. Without
 * `keyPredicate`, each element is its own key.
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
  const passes = await mapAsync(list, predicate);
  return list.filter((_, index) => passes[index]);
}

/** Pauses before each batch, so that a long list doesn't block the page. */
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
