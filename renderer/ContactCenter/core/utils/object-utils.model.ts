export type PlainObject = Record<string, unknown>;

/** Returns whether the value is a plain object, not an array or a class instance such as a date. */
export function isPlainObject(value: unknown): value is PlainObject {
  if (typeof value !== 'object' || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

/**
 * Returns a merged copy. Values from `source` take precedence, and nested objects are merged too.
 */
export function deepMerge<T extends object, S extends object>(target: T, source: S): T & S {
  const merged = { ...target } as PlainObject;
  for (const [key, value] of Object.entries(source)) {
    const currentValue = merged[key];
    const canMerge = isPlainObject(currentValue) && isPlainObject(value);
    merged[key] = canMerge ? deepMerge(currentValue, value) : value;
  }
  return merged as T & S;
}

export const objectKeys = <T extends object>(record: T) =>
  Object.keys(record) as (keyof T & string)[];

export const objectValues = <T extends object>(record: T) =>
  Object.values(record) as T[keyof T & string][];

export const objectEntries = <T extends object>(record: T) =>
  Object.entries(record) as [keyof T & string, T[keyof T & string]][];

export const mapKeys = <V>(record: Record<string, V>, toKey: (key: string) => string) =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [toKey(key), value]));

/** Compares two values by their JSON, so the order of the entries matters. */
export const jsonEqual = (a: unknown, b: unknown): boolean =>
  a === b || JSON.stringify(a) === JSON.stringify(b);

/** Compares arrays and plain objects by their content, and everything else by identity. */
export function deepEqual(a: unknown, b: unknown): boolean {
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((item, index) => deepEqual(item, b[index]));
  }
  if (isPlainObject(a) && isPlainObject(b)) {
    return sameKeys(a, b) && Object.keys(a).every((key) => deepEqual(a[key], b[key]));
  }
  return Object.is(a, b);
}

/** Returns whether an object has a value at any depth. An empty list also counts as a value. */
export const hasAnyValue = (record: object | null | undefined): boolean =>
  Object.values(record ?? {}).some((value) =>
    isPlainObject(value) ? hasAnyValue(value) : Boolean(value),
  );

export function sameKeys(...records: unknown[]): boolean {
  if (!records.every(isPlainObject)) return false;
  const [firstRecord = {}, ...otherRecords] = records;
  const firstKeys = Object.keys(firstRecord);
  return otherRecords.every((record) => {
    if (Object.keys(record).length !== firstKeys.length) return false;
    return firstKeys.every((key) => Object.hasOwn(record, key));
  });
}
