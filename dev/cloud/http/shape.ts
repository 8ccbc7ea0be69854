/*
 * Checks data from requests at run time and gives it a static type. A shape is a function that
 * returns the accepted value or throws a `Refusal` with status 400, which names the path of the
 * wrong value. Simple shapes are combined into lists and records, which extend the path as they
 * descend. `readBody` and `readQuery` start the check with a request's data.
 */
import { type CloudRequest, Refusal } from './router.ts';

/** Checks an unknown value, and returns it with its type. */
export type Shape<T> = (value: unknown, path: string) => T;
export type Shaped<S> = S extends Shape<infer T> ? T : never;

/**
 * The return type `never` lets shapes use this call as the other branch of an expression without
 * widening their own type.
 */
const refuse = (path: string, expected: string): never => {
  throw new Refusal(400, { message: `"${path}" should be ${expected}` });
};

export const text: Shape<string> = (value, path) =>
  typeof value === 'string' ? value : refuse(path, 'a text');

/**
 * `JSON.parse` turns a huge number such as `1e999` into `Infinity`, which is refused here.
 */
export const number: Shape<number> = (value, path) =>
  typeof value === 'number' && Number.isFinite(value) ? value : refuse(path, 'a number');

export const flag: Shape<boolean> = (value, path) =>
  typeof value === 'boolean' ? value : refuse(path, 'true or false');

/** Accepts any value, for fields that the page sends but the cloud doesn't store. */
export const ignored: Shape<undefined> = () => undefined;

export const phone: Shape<string> = (value, path) =>
  typeof value === 'string' && /^\+?\d{2,15}$/.test(value) ? value : refuse(path, 'a phone number');

export const dateText: Shape<string> = (value, path) =>
  typeof value === 'string' && !Number.isNaN(Date.parse(value)) ? value : refuse(path, 'a date');

/**
 * `??` rather than `||` keeps falsy options valid: `oneOf(0, 1)` returns 0 for 0.
 */
export const oneOf =
  <T extends string | number>(...options: readonly T[]): Shape<T> =>
  (value, path) =>
    options.find((option) => option === value) ?? refuse(path, `one of ${options.join(', ')}`);

export const nullable =
  <T>(shape: Shape<T>): Shape<T | null> =>
  (value, path) =>
    value === null ? null : shape(value, path);

/**
 * Accepts a missing value, but leaves `null` to the inner shape, so `optional(text)` refuses
 * `null`.
 */
export const optional =
  <T>(shape: Shape<T>): Shape<T | undefined> =>
  (value, path) =>
    value === undefined ? undefined : shape(value, path);

export const listOf =
  <T>(shape: Shape<T>): Shape<T[]> =>
  (value, path) =>
    Array.isArray(value)
      ? value.map((item, index) => shape(item, `${path}[${index}]`))
      : refuse(path, 'a list');

type Fields = Record<string, Shape<unknown>>;
/**
 * Finds the fields whose shape can return `undefined`, so that `RecordOf` lets callers omit
 * exactly these keys.
 */
type OptionalKeys<F extends Fields> = {
  [K in keyof F]: undefined extends Shaped<F[K]> ? K : never;
}[keyof F];
export type RecordOf<F extends Fields> = {
  [K in Exclude<keyof F, OptionalKeys<F>>]: Shaped<F[K]>;
} & {
  [K in OptionalKeys<F>]?: Shaped<F[K]>;
};

/** Checks an object and each of its fields. Rejects unknown fields to catch typos. */
export const record =
  <F extends Fields>(fields: F): Shape<RecordOf<F>> =>
  (value, path) => {
    if (typeof value !== 'object' || value === null || Array.isArray(value)) {
      return refuse(path, 'a record');
    }
    const unknownKey = Object.keys(value).find((key) => !(key in fields));
    if (unknownKey !== undefined) {
      throw new Refusal(400, { message: `"${path}" has no field "${unknownKey}"` });
    }
    // A missing field reaches its shape as `undefined`, so the shape decides whether the field is
    // required.
    const uncheckedFields = new Map(Object.entries(value));
    const checkedFields = Object.entries(fields).map(([key, shape]) => [
      key,
      shape(uncheckedFields.get(key), `${path}.${key}`),
    ]);
    // Drops keys without a value, so spreading the result over an existing object doesn't
    // overwrite its fields with `undefined`.
    const presentFields = checkedFields.filter(([, fieldValue]) => fieldValue !== undefined);
    return Object.fromEntries(presentFields) as RecordOf<F>;
  };

export function readBody<T>({ body }: CloudRequest, shape: Shape<T>): T {
  let value: unknown;
  try {
    // An empty body becomes `undefined`: an `optional` shape accepts it, while a `record` refuses
    // it.
    value = body.length > 0 ? JSON.parse(body.toString('utf8')) : undefined;
  } catch {
    throw new Refusal(400, { message: 'The body is not JSON' });
  }
  return shape(value, 'body');
}

/** Reads a whole number from a query parameter. */
export const wholeText: Shape<number> = (value, path) =>
  typeof value === 'string' && /^-?\d+$/.test(value)
    ? Number(value)
    : refuse(path, 'a whole number');

/**
 * Keeps the digits as text, so leading zeros survive: "007" stays "007".
 */
export const digitsText: Shape<string> = (value, path) =>
  typeof value === 'string' && /^\d+$/.test(value) ? value : refuse(path, 'digits');

export const flagText: Shape<boolean> = (value, path) =>
  value === 'true' || value === 'false' ? value === 'true' : refuse(path, 'true or false');

/**
 * Empty parts are dropped: "a,,b" gives two texts, and an empty parameter gives an empty list.
 */
export const textList: Shape<string[]> = (value, path) =>
  typeof value === 'string' ? value.split(',').filter(Boolean) : refuse(path, 'texts with commas');

/**
 * Query values arrive as texts, so fields need shapes such as `wholeText`, since `number` would
 * refuse "5". If a parameter is repeated, its last value counts.
 */
export const readQuery = <F extends Fields>({ query }: CloudRequest, fields: F): RecordOf<F> =>
  record(fields)(Object.fromEntries(query), 'query');

/**
 * Refuses the request if its query parameters are invalid. To get their values too, call
 * `readQuery`.
 */
export const checkQuery = (request: CloudRequest, fields: Fields): void => {
  readQuery(request, fields);
};
