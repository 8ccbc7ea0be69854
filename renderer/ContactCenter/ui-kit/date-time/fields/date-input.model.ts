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
const limitDayToMonth = (day: number, month: number, year = leapYear) =>
  limit(day, { min: 1, max: DateTime.utc(year, month).daysInMonth ?? 31 });

/**
 * Corrects the numbers when the user leaves a field. An empty field is filled from `previousDate`.
 * February 29 is allowed until the user has typed the year, which is the last field.
 */
export function correctNumbers(
  blurredField: DateField,
  typedNumbers: DateNumbers,
  previousDate: DateText | null,
): Partial<DateNumbers> {
  const previousNumbers = DateTime.fromISO(previousDate ?? '', { setZone: true });
  const requireNumber = (field: DateField) => {
    const isEmpty = Number.isNaN(typedNumbers[field]);
    const number = isEmpty ? previousNumbers[field] : typedNumbers[field];
    if (Number.isNaN(number)) {
      throw new Error(`[Control${labels[blurredField]}]: ${labels[field]} is NaN`);
    }
    return number;
  };
  switch (blurredField) {
    case 'month': {
      const month = limitMonth(requireNumber('month'));
      const dayIfTyped = typedNumbers.day; // The user may not have typed the day yet
      return { month, day: limitDayToMonth(dayIfTyped, month) };
    }
    case 'day': {
      const day = requireNumber('day');
      const month = limitMonth(requireNumber('month'));
      return { day: limitDayToMonth(day, month) };
    }
    case 'year': {
      const day = requireNumber('day');
      const month = limitMonth(requireNumber('month'));
      const year = requireNumber('year');
      return { month, day: limitDayToMonth(day, month, year), year };
    }
  }
}

type Bounds = { min: DateText | null; max: DateText | null };

/**
 * Returns the typed date, or null if a field is empty. The time of day comes from `previousDate`,
 * or is the current UTC time if there is no previous date.
 */
export function composeDate(
  { year, month, day }: DateNumbers,
  previousDate: DateText | null,
  { min, max }: Bounds,
): DateText | null {
  const hasEmptyField = [year, month, day].some(Number.isNaN);
  if (hasEmptyField) return null;
  const typedDay = formatDay({ year, month }, limitDayToMonth(day, month, year));
  const dateWithTime = previousDate ?? DateTime.utc().toISO();
  return moveToDay(dateWithTime, limitDay(typedDay, min, max));
}
