/*
 * Defines the values that report expressions work with and the functions and operators that
 * compute them. `functions` and `operators` are tables whose keys are the names and signs used in
 * expressions. All date functions convert their argument with `toDateTime`, so they can be nested
 * and accept a moment, a date, seconds or ISO text. Moments and `DateTime` values keep their time
 * zone, while numbers and strings are read as UTC.
 */
import { DateTime, Info } from 'luxon';
import { Refusal } from '../http/router.ts';

/** A timestamp in a row. Creates a `DateTime` only on demand, because reports have many rows. */
export class Moment {
  private readonly at: number;
  private readonly zone: string;

  constructor(at: number, zone: string) {
    this.at = at;
    this.zone = zone;
  }

  /**
   * Milliseconds, as in a `DateTime`, so that `compare` can mix both kinds of timestamps.
   */
  valueOf(): number {
    return this.at;
  }

  toDateTime(): DateTime {
    return DateTime.fromMillis(this.at, { zone: this.zone });
  }
}

export type Value = string | number | boolean | null | DateTime | Moment | Value[];

/** Numbers are seconds since 1970. Strings are dates such as "2026-03-31". */
const toDateTime = (value: Value): DateTime => {
  if (value instanceof DateTime) return value;
  if (value instanceof Moment) return value.toDateTime();
  return typeof value === 'number'
    ? DateTime.fromSeconds(value, { zone: 'utc' })
    : DateTime.fromISO(String(value), { zone: 'utc' });
};
/**
 * Drops the time and the zone. Luxon returns null for an invalid date, which becomes an empty
 * text.
 */
const toDate = (time: DateTime): string => time.toISODate() ?? '';

/**
 * Created once when the module loads. Luxon counts months from 1 and weekdays from Monday as 1, so
 * the formatters subtract 1 to get an index.
 */
const months = Info.months('long', { locale: 'en-US' });
const weekdays = Info.weekdays('long', { locale: 'en-US' });
const pad = (part: number): string => String(part).padStart(2, '0');
const clock = ({ hour, minute, second }: DateTime): string =>
  [hour, minute, second].map(pad).join(':');
const halfDay = ({ hour }: DateTime): string => (hour < 12 ? 'AM' : 'PM');
/**
 * Midnight and noon both give "12", and 15 gives "03".
 */
const hourOfHalfDay = ({ hour }: DateTime): string => pad(hour % 12 || 12);

/** Formatters by the letter after "%". Must be fast, because reports format thousands of dates. */
const formats: Record<string, (time: DateTime) => string> = {
  Y: ({ year }) => String(year),
  b: ({ month }) => months[month - 1]?.slice(0, 3) ?? '',
  // This is the full name of the month. Minutes are "%i".
  M: ({ month }) => months[month - 1] ?? '',
  c: ({ month }) => pad(month),
  d: ({ day }) => pad(day),
  e: ({ day }) => String(day),
  W: ({ weekday }) => weekdays[weekday - 1] ?? '',
  H: ({ hour }) => pad(hour),
  h: hourOfHalfDay,
  i: ({ minute }) => pad(minute),
  s: ({ second }) => pad(second),
  p: halfDay,
  r: (time) => `${hourOfHalfDay(time)}:${pad(time.minute)} ${halfDay(time)}`,
  T: clock,
};
const format = (value: Value, pattern: Value): string => {
  const time = toDateTime(value);
  // With the pattern "%b %e, %Y", 31 March 2026 becomes "Mar 31, 2026". Characters outside such
  // codes are kept, and an unknown letter refuses the request.
  return String(pattern).replace(/%(\w)/g, (_, letter: string) => {
    const write = formats[letter];
    if (!write) throw new Refusal(400, { message: `There is no format "%${letter}"` });
    return write(time);
  });
};

/** Weeks start on Sunday, because the page never asks for a different first day. */
const toStartOfWeek = (time: DateTime): DateTime =>
  time.startOf('day').minus({ days: time.weekday % 7 });

/**
 * Always adds numbers, even if the operands are strings: "2" and "3" give 5. Text is joined by
 * `concat`.
 */
const add = (left: Value, right: Value): Value => Number(left) + Number(right);
/**
 * Division by zero doesn't throw. It gives Infinity, or NaN for 0 / 0.
 */
const divide = (left: Value, right: Value): Value => Number(left) / Number(right);

/**
 * The functions that work on single values, unlike aggregates. Only `isNull` is ever called with
 * null. For all other functions, `Query` itself returns null if an argument is null.
 */
export const functions: Record<string, (...args: Value[]) => Value> = {
  // The defaults, here and below, apply only to arguments that the expression leaves out.
  multiply: (left = 0, right = 0) => Number(left) * Number(right),
  divide: (left = 0, right = 0) => divide(left, right),
  // Rounds towards zero, so -7 divided by 2 is -3.
  intDiv: (left = 0, right = 1) => Math.trunc(Number(left) / Number(right)),
  concat: (...parts) => parts.map(String).join(''),
  toString: (value: Value = null) => String(value),
  toInt32: (value = null) => Math.trunc(Number(value)),
  // Any value can be null here, so there is nothing to convert.
  toNullable: (value = null) => value,
  toUUIDOrNull: (value = null) => value,
  isNull: (value = null) => value === null,
  length: (value = null) => (Array.isArray(value) ? value.length : String(value).length),
  toDateTime: (value = null) => toDateTime(value),
  fromUnixTimestamp: (value = null) => toDateTime(value),
  formatDateTime: (value = null, pattern = '') => format(value, pattern),
  // This and the next three functions do the same as `formatDateTime`. The pattern alone decides
  // what is shown.
  formatMonth: (value = null, pattern = '') => format(value, pattern),
  formatDay: (value = null, pattern = '') => format(value, pattern),
  formatHour: (value = null, pattern = '') => format(value, pattern),
  formatHourOfDay: (value = null, pattern = '') => format(value, pattern),
  toYear: (value = null) => toDateTime(value).year,
  toQuarter: (value = null) => toDateTime(value).quarter,
  toMonth: (value = null) => toDateTime(value).month,
  // Sunday is 0 and Saturday is 6, which agrees with weeks that start on Sunday.
  toDayOfWeek: (value = null) => toDateTime(value).weekday % 7,
  toHour: (value = null) => toDateTime(value).hour,
  // Luxon limits the day to the length of the month: one month after "2026-01-31" is "2026-02-28".
  addMonths: (value = null, months = 0) =>
    toDate(toDateTime(value).plus({ months: Number(months) })),
  // Quarters, months and weeks start with a plain date, returned as text. If another function
  // reads this text, it counts as midnight UTC.
  toStartOfQuarter: (value = null) => toDate(toDateTime(value).startOf('quarter')),
  toStartOfMonth: (value = null) => toDate(toDateTime(value).startOf('month')),
  toStartOfWeek: (value = null) => toDate(toStartOfWeek(toDateTime(value))),
  // For Wednesday, 1 April 2026, the week starts on "2026-03-29" and its last day is "2026-04-04".
  toLastDayOfWeek: (value = null) => toDate(toStartOfWeek(toDateTime(value)).plus({ days: 6 })),
  // Days and hours remain `DateTime` values, so they keep the zone of the timestamp.
  toStartOfDay: (value = null) => toDateTime(value).startOf('day'),
  toStartOfHour: (value = null) => toDateTime(value).startOf('hour'),
};

/** Dates are compared as numbers. Null counts as 0. */
const toComparable = (value: Value): string | number =>
  typeof value === 'string' ? value : Number(value);
/**
 * Two separate date objects for the same instant are equal here, which they wouldn't be with
 * `===`. Two strings are compared character by character, which puts ISO dates in chronological
 * order.
 */
export const compare = (left: Value, right: Value): number => {
  const [a, b] = [toComparable(left), toComparable(right)];
  return a < b ? -1 : a > b ? 1 : 0;
};

export const operators: Record<string, (left: Value, right: Value) => Value> = {
  // Both sides are already computed when an operator is called, so nothing is skipped if the left
  // side decides the result.
  or: (left, right) => Boolean(left) || Boolean(right),
  and: (left, right) => Boolean(left) && Boolean(right),
  // Items are compared strictly, without conversion: the text "5" isn't in a list that contains
  // the number 5.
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

/**
 * A cell must be a single value, so dates become ISO texts with their offset and lists become JSON
 * text.
 */
export const toJsonValue = (value: Value): string | number | boolean | null => {
  if (value instanceof DateTime || value instanceof Moment) return toDateTime(value).toISO();
  return Array.isArray(value) ? JSON.stringify(value) : value;
};
