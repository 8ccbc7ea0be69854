import { DateTime } from 'luxon';

export type Value = string | number | boolean | null | DateTime | Value[];

/** Dates without a time are texts like "2026-03-31". */
const toDateTime = (value: Value): DateTime => {
  if (value instanceof DateTime) return value;
  return typeof value === 'number'
    ? DateTime.fromSeconds(value, { zone: 'utc' })
    : DateTime.fromISO(String(value), { zone: 'utc' });
};
const toDate = (time: DateTime): string => time.toISODate() ?? '';

/** What follows a "%" in the service's formats, in the words of the date library. */
const formats: Record<string, string> = {
  Y: 'yyyy',
  b: 'LLL',
  M: 'LLLL',
  c: 'LL',
  d: 'dd',
  e: 'd',
  W: 'cccc',
  H: 'HH',
  h: 'hh',
  i: 'mm',
  s: 'ss',
  S: 'ss',
  p: 'a',
  r: 'hh:mm a',
  T: 'HH:mm:ss',
};
const format = (value: Value, pattern: Value): string => {
  const time = toDateTime(value).setLocale('en-US');
  return String(pattern).replace(/%(\w)/g, (_, letter: string) =>
    time.toFormat(formats[letter] ?? ''),
  );
};

/** Weeks begin on Sunday, the only one of the service's modes that is asked for. */
const toStartOfWeek = (time: DateTime): DateTime =>
  time.startOf('day').minus({ days: time.weekday % 7 });

const add = (left: Value, right: Value): Value => Number(left) + Number(right);
const divide = (left: Value, right: Value): Value => Number(left) / Number(right);

/** For functions of values; those that look at many rows are in the query. None but `isNull` is asked about null. */
export const functions: Record<string, (...args: Value[]) => Value> = {
  multiply: (left = 0, right = 0) => Number(left) * Number(right),
  divide: (left = 0, right = 0) => divide(left, right),
  intDiv: (left = 0, right = 1) => Math.trunc(Number(left) / Number(right)),
  concat: (...parts) => parts.map(String).join(''),
  toString: (value: Value = null) => String(value),
  toInt32: (value = null) => Math.trunc(Number(value)),
  toNullable: (value = null) => value,
  toUUIDOrNull: (value = null) => value,
  isNull: (value = null) => value === null,
  length: (value = null) => (Array.isArray(value) ? value.length : String(value).length),
  toDateTime: (value = null) => toDateTime(value),
  fromUnixTimestamp: (value = null) => toDateTime(value),
  formatDateTime: (value = null, pattern = '') => format(value, pattern),
  formatMonth: (value = null, pattern = '') => format(value, pattern),
  formatDay: (value = null, pattern = '') => format(value, pattern),
  formatHour: (value = null, pattern = '') => format(value, pattern),
  formatHourOfDay: (value = null, pattern = '') => format(value, pattern),
  toYear: (value = null) => toDateTime(value).year,
  toQuarter: (value = null) => toDateTime(value).quarter,
  toMonth: (value = null) => toDateTime(value).month,
  toDayOfWeek: (value = null) => toDateTime(value).weekday % 7,
  toHour: (value = null) => toDateTime(value).hour,
  addMonths: (value = null, months = 0) =>
    toDate(toDateTime(value).plus({ months: Number(months) })),
  toStartOfQuarter: (value = null) => toDate(toDateTime(value).startOf('quarter')),
  toStartOfMonth: (value = null) => toDate(toDateTime(value).startOf('month')),
  toStartOfWeek: (value = null) => toDate(toStartOfWeek(toDateTime(value))),
  toLastDayOfWeek: (value = null) => toDate(toStartOfWeek(toDateTime(value)).plus({ days: 6 })),
  toStartOfDay: (value = null) => toDateTime(value).startOf('day'),
  toStartOfHour: (value = null) => toDateTime(value).startOf('hour'),
};

/** Dates are compared by their moment; null sorts as the smallest. */
const toComparable = (value: Value): string | number =>
  value instanceof DateTime ? value.toMillis() : typeof value === 'string' ? value : Number(value);
export const compare = (left: Value, right: Value): number => {
  const [a, b] = [toComparable(left), toComparable(right)];
  return a < b ? -1 : a > b ? 1 : 0;
};

export const operators: Record<string, (left: Value, right: Value) => Value> = {
  or: (left, right) => Boolean(left) || Boolean(right),
  and: (left, right) => Boolean(left) && Boolean(right),
  in: (left, right) => Array.isArray(right) && right.includes(left),
  '=': (left, right) => compare(left, right) === 0,
  '==': (left, right) => compare(left, right) === 0,
  '!=': (left, right) => compare(left, right) !== 0,
  '<': (left, right) => compare(left, right) < 0,
  '>': (left, right) => compare(left, right) > 0,
  '<=': (left, right) => compare(left, right) <= 0,
  '>=': (left, right) => compare(left, right) >= 0,
  '+': add,
  '-': (left, right) => Number(left) - Number(right),
  '*': (left, right) => Number(left) * Number(right),
  '/': divide,
  '%': (left, right) => Number(left) % Number(right),
};
