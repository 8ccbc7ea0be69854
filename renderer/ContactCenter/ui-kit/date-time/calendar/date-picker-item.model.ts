import { msBetweenClocks } from '@core/utils/date-utils.model';
import { MS_IN_DAY } from '@core/utils/time-units.model';
import { isDefined } from '@core/utils/value-utils.model';
import type { TooltipContent } from '@ui-kit/tooltip/tooltip.model';
import { DateTime } from 'luxon';
import {
  type CalendarMonth,
  type DateList,
  type DateText,
  formatDay,
  formatMonth,
  limitDay,
  moveToDay,
  readMonth,
  toDay,
  toMonth,
} from '../days.model';
import { type Month, monthShortNames } from '../months.model';

/** The numbers are the same as in the date library Luxon. */
export enum CalendarWeekDay {
  Monday = 1,
  Tuesday,
  Wednesday,
  Thursday,
  Friday,
  Saturday,
  Sunday,
}

export const weekDayLabels: Record<CalendarWeekDay, string> = {
  [CalendarWeekDay.Monday]: 'Mo',
  [CalendarWeekDay.Tuesday]: 'Tu',
  [CalendarWeekDay.Wednesday]: 'We',
  [CalendarWeekDay.Thursday]: 'Th',
  [CalendarWeekDay.Friday]: 'Fr',
  [CalendarWeekDay.Saturday]: 'Sa',
  [CalendarWeekDay.Sunday]: 'Su',
};

export type DatePickerItemConfig = {
  firstWeekDay?: CalendarWeekDay | null;
  /** The time zone that determines which day is today. */
  timezone?: string;
  month?: Month | null;
  year?: number | null;
  minDate?: DateText | null;
  maxDate?: DateText | null;
  /** 1 to select a single date, 2 to select a range. */
  valueCount?: 1 | 2 | null;
};

export type DatePickerDayPosition = 'first' | 'last' | 'both';

/** The background of the selected days in one week. */
export type DatePickerItemCalendarEffect = {
  /** A CSS `grid-area`. The first row of the grid contains the names of the weekdays. */
  area: string;
  /**
   * With "start" or "end", the background fades out on the left or right, because the range
   * continues in another month.
   */
  style: 'start' | 'all' | 'end';
};

const daysInWeek = 7;

export const getWeekOrder = (firstWeekDay: CalendarWeekDay): CalendarWeekDay[] =>
  Array.from({ length: daysInWeek }, (_, column) => ((firstWeekDay - 1 + column) % daysInWeek) + 1);

/** Returns the days of a month, padded with null so that each week has seven entries. */
export function getMonthDays(
  { year, month }: CalendarMonth,
  firstWeekDay: CalendarWeekDay,
): (number | null)[] {
  const { weekday, daysInMonth = 0 } = DateTime.utc(year, month);
  const blanksBefore = (weekday - firstWeekDay + daysInWeek) % daysInWeek;
  const blanksAfter = daysInWeek - ((blanksBefore + daysInMonth) % daysInWeek);
  return [
    ...Array.from({ length: blanksBefore }, () => null),
    ...Array.from({ length: daysInMonth }, (_, index) => index + 1),
    ...Array.from({ length: blanksAfter }, () => null),
  ];
}

/**
 * Returns the selection after a click on a date. In a range, clicking a day before the start moves
 * the start, and clicking any other day moves the end. Both keep their time of day.
 */
export function getPotentialDates(
  date: DateText,
  selectedDates: DateList | null,
  valueCount: number,
): DateList {
  const dates = selectedDates ?? [];
  if (valueCount < 2) return [date, ...dates.slice(1)];
  if (dates.includes(null)) return dates.with(dates.indexOf(null), date);
  const [start, end] = dates;
  if (!start) return [date];
  const day = toDay(date);
  if (day < toDay(start)) return dates.with(0, moveToDay(start, day));
  if (!end) return [start, date];
  // Clicking the end day again selects only that day.
  return day === toDay(end)
    ? dates.with(0, moveToDay(start, day))
    : dates.with(1, moveToDay(end, day));
}

/** Returns whether the day is the first or last day of the selection, or both. Otherwise null. */
export function getDayPosition(
  day: string,
  selectedDates: DateList | null,
): DatePickerDayPosition | null {
  const days = (selectedDates ?? []).filter(isDefined).map(toDay);
  if (!days.includes(day)) return null;
  if (new Set(days).size === 1) return 'both';
  return day === days[0] ? 'first' : 'last';
}

/**
 * Returns the day that gets the focus when the user tabs into the calendar: the first of `dates`
 * that is in the month, or else the month's first selectable day.
 */
export function getTabStop(
  month: CalendarMonth,
  { minDate, maxDate }: Pick<DatePickerItemConfig, 'minDate' | 'maxDate'>,
  dates: DateList,
): number {
  const isShown = (day: string) => toMonth(day) === formatMonth(month);
  const day = dates.filter(isDefined).map(toDay).find(isShown) ?? formatDay(month, 1);
  return Number(limitDay(day, minDate, maxDate).slice(8));
}

export function getCalendarEffects(
  days: readonly (number | null)[],
  month: CalendarMonth,
  selectedDates: DateList | null,
  valueCount: number,
): DatePickerItemCalendarEffect[] {
  const selected = (selectedDates ?? []).filter(isDefined).map(toDay);
  const [first, last] = [selected[0], selected.at(-1)];
  if (!first || !last || selected.length < valueCount) return [];
  if (valueCount > 1 && first === last) return [];

  const isCovered = (day: number | null) => {
    const text = day && formatDay(month, day);
    return !!text && first <= text && text <= last;
  };
  const effects: DatePickerItemCalendarEffect[] = [];
  for (let row = 0; row * daysInWeek < days.length; row += 1) {
    const week = days.slice(row * daysInWeek, (row + 1) * daysInWeek).map(isCovered);
    if (!week.includes(true)) continue;
    const [left, right] = [week.indexOf(true) + 1, week.lastIndexOf(true) + 2];
    effects.push({ area: `${row + 2} / ${left} / ${row + 3} / ${right}`, style: 'all' });
  }
  const [start, end] = [effects[0], effects.at(-1)];
  if (end && toMonth(last) > formatMonth(month)) end.style = 'end';
  if (start && toMonth(first) < formatMonth(month)) start.style = 'start';
  return effects;
}

/** Returns a string like "Mar 5, 2026". */
const formatDayText = (date: DateText) => {
  const { year, month } = readMonth(date);
  return `${monthShortNames[month]} ${Number(toDay(date).slice(8))}, ${year}`;
};

/** Returns a tooltip with the range that a click would select. The changed date is bold. */
export function getRangeTooltip(
  potentialDates: DateList,
  selectedDates: DateList | null,
): TooltipContent | null {
  const [start, end] = potentialDates;
  if (!start || !end) return null;
  const movedEnd = selectedDates && [start, end].findIndex((date, i) => date !== selectedDates[i]);
  const highlightMovedEnd = (date: DateText, index: number) =>
    index === movedEnd ? `<b>${formatDayText(date)}</b>` : formatDayText(date);
  const days = Math.ceil(msBetweenClocks(start, end) / MS_IN_DAY);
  return days <= 1
    ? { body: 'Single day', note: highlightMovedEnd(start, 0) }
    : {
        body: `${days} days`,
        note: `${highlightMovedEnd(start, 0)} – ${highlightMovedEnd(end, 1)}`,
      };
}
