import { limit } from '@core/utils/number-utils.model';
import { DateTime } from 'luxon';
import { type DateText, formatDay, limitDay, moveToDay } from '../days.model';
import type { Segment } from './segments.model';

export type DateField = 'month' | 'day' | 'year';
/** The typed numbers. An empty field is NaN. */
export type DateNumbers = Record<DateField, number>;

const labels: Record<DateField, string> = { month: 'Month', day: 'Day', year: 'Year' };

const createSegment = (name: DateField, hint: string): Segment => ({
  name,
  testId: `date-input-${name}`,
  label: labels[name],
  hint,
  placeholder: hint,
  length: hint.length,
});
export const dateSegments = [
  createSegment('month', 'mm'),
  createSegment('day', 'dd'),
  createSegment('year', 'yyyy'),
];

/** Adds the current century to a one- or two-digit year, for example 2026 for 26. */
export const toFullYear = (year: number): number =>
  year >= 0 && year < 100 ? Math.floor(DateTime.utc().year / 100) * 100 + year : year;

const leapYear = 2000;
const limitMonth = (month: number) => limit(month, { min: 1, max: 12 });
const limitToMonth = (day: number, month: number, year = leapYear) =>
  limit(day, { min: 1, max: DateTime.utc(year, month).daysInMonth ?? 31 });

/**
 * Corrects the numbers after the user has left the field `left`. February 29 is allowed until the
 * user has typed the year, which is the last field.
 */
export function correctNumbers(
  left: DateField,
  numbers: DateNumbers,
  value: DateText | null,
): Partial<DateNumbers> {
  const current = DateTime.fromISO(value ?? '', { setZone: true });
  const need = (field: DateField) => {
    const number = Number.isNaN(numbers[field]) ? current[field] : numbers[field];
    if (Number.isNaN(number)) {
      throw new Error(`[Control${labels[left]}]: ${labels[field]} is NaN`);
    }
    return number;
  };
  switch (left) {
    case 'month': {
      const month = limitMonth(need('month'));
      return { month, day: limitToMonth(numbers.day, month) };
    }
    case 'day':
      return { day: limitToMonth(need('day'), limitMonth(need('month'))) };
    case 'year': {
      const [day, month, year] = [need('day'), limitMonth(need('month')), need('year')];
      return { month, day: limitToMonth(day, month, year), year };
    }
  }
}

type Bounds = { min: DateText | null; max: DateText | null };

/**
 * Returns the typed date, or null if a field is empty. The new date has the same time of day as the
 * previous value. If there was no previous value, the date gets the current time in UTC.
 */
export function composeDate(
  { year, month, day }: DateNumbers,
  value: DateText | null,
  { min, max }: Bounds,
): DateText | null {
  if ([year, month, day].some(Number.isNaN)) return null;
  const date = formatDay({ year, month }, limitToMonth(day, month, year));
  return moveToDay(value ?? DateTime.utc().toISO(), limitDay(date, min, max));
}
