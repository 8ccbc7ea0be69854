import { DateTime } from 'luxon';
import type { Month } from './months.model';

/**
 * An ISO date, usually with a time and a UTC offset. The functions in this file compare days and
 * months as strings and ignore the offset.
 */
export type DateText = string;
/** One date, or the start and the end of a range. */
export type DateList = readonly (DateText | null)[];
export type CalendarMonth = { year: number; month: Month };

/** Returns a string like "2026-03-05". */
export const toDay = (date: DateText): string => date.slice(0, 10);
export const readDayOfMonth = (date: DateText): number => Number(date.slice(8, 10));
/** Returns a string like "2026-03". */
export const toMonth = (date: DateText): string => date.slice(0, 7);

const padded = (value: number, length: number) => String(value).padStart(length, '0');
export const formatYear = (year: number): string => padded(year, 4);
export const formatMonth = ({ year, month }: CalendarMonth): string =>
  `${formatYear(year)}-${padded(month, 2)}`;
export const formatDay = (month: CalendarMonth, day: number): string =>
  `${formatMonth(month)}-${padded(day, 2)}`;

export function readMonth(date: DateText): CalendarMonth {
  const [year = NaN, month = NaN] = toMonth(date).split('-').map(Number);
  return { year, month };
}

export function addMonths({ year, month }: CalendarMonth, count: number): CalendarMonth {
  const months = year * 12 + month - 1 + count;
  return { year: Math.floor(months / 12), month: (months % 12) + 1 };
}

export const addDays = (day: string, count: number): string =>
  DateTime.fromISO(day, { zone: 'utc' }).plus({ days: count }).toISODate() ?? day;

/** Changes the day but keeps the time of day and the UTC offset. */
export const moveToDay = (date: DateText, day: string): DateText => toDay(day) + date.slice(10);

type Bound = DateText | null | undefined;

/** Returns the given day, or the nearest allowed day if it is before `min` or after `max`. */
export function limitDay(day: string, min: Bound, max: Bound): string {
  if (min && day < toDay(min)) return toDay(min);
  return max && day > toDay(max) ? toDay(max) : day;
}

export const isDayAllowed = (day: string, min: Bound, max: Bound): boolean =>
  limitDay(day, min, max) === day;
