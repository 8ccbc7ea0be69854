import { isValidDateString, readIso } from '@core/utils/date-utils.model';
import { DateTime } from 'luxon';

const weekDays = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

export function formatWeekDay(index: number): string {
  const name = weekDays[index];
  if (name !== undefined) return name;
  throw new Error(`getWeekDay: WeekDay cannot be more than ${weekDays.length - 1} and less than 0`);
}

/**
 * Returns a string such as "Jan 7, 2024 – Jan 13, 2024". The backend identifies a week by its first
 * day, a Sunday.
 */
export function formatWeekPeriod(text: string, locale = 'en-US'): string {
  isValidDateString(text, { errorIfFailed: true });
  const luxonWeekStart = readIso(text, { setZone: true, locale }).startOf('week'); // A Monday
  const firstDay = luxonWeekStart.plus({ days: 6 });
  const lastDay = firstDay.plus({ days: 6 });
  return [firstDay, lastDay].map((day) => day.toLocaleString(DateTime.DATE_MED)).join(' – ');
}
