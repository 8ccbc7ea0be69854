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
  readDayOfMonth,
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
  /** The time zone of the calendar, for example to find out which day is today. */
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
   * If the range continues in another month, the background fades out: on the left with "start",
   * and on the right with "end".
   */
  style: 'start' | 'all' | 'end';
};

const fadedOnLeft = 'start';
const fadedOnRight = 'end';

const daysInWeek = 7;

export const getWeekOrder = (firstWeekDay: CalendarWeekDay): CalendarWeekDay[] =>
  Array.from({ length: daysInWeek }, (_, column) => ((firstWeekDay - 1 + column) % daysInWeek) + 1);

/**
 * Returns the days of a month, padded with null so that each week has seven entries. If the month
 * ends with a full week, an empty week follows, which isn't visible in the calendar.
 */
export function getMonthDays(
  { year, month }: CalendarMonth,
  firstWeekDay: CalendarWeekDay,
): (number | null)[] {
  const { weekday: weekdayOfFirst, daysInMonth = 0 } = DateTime.utc(year, month);
  const blankCountBefore = (weekdayOfFirst - firstWeekDay + daysInWeek) % daysInWeek;
  const cellsUsedInUnfinishedWeek = (blankCountBefore + daysInMonth) % daysInWeek;
  const blankCountAfter = daysInWeek - cellsUsedInUnfinishedWeek;
  const daysOfMonth = Array.from({ length: daysInMonth }, (_, index) => index + 1);
  return [...createBlanks(blankCountBefore), ...daysOfMonth, ...createBlanks(blankCountAfter)];
}

const createBlanks = (count: number): null[] => Array.from({ length: count }, () => null);

const startIndex = 0;
const endIndex = 1;

/**
 * Returns the selection after a click on a date. In a range, a click before the start or on the end
 * day moves the start. Any other click moves the end. The time of day stays the same.
 */
export function getPotentialDates(
  clickedDate: DateText,
  selectedDates: DateList | null,
  valueCount: number,
): DateList {
  const dates = selectedDates ?? [];
  const isRange = valueCount > 1;
  if (!isRange) return [clickedDate, ...dates.slice(1)];
  const missingDateIndex = dates.indexOf(null);
  if (missingDateIndex >= 0) return dates.with(missingDateIndex, clickedDate);
  const [start, end] = dates;
  if (!start) return [clickedDate];

  const clickedDay = toDay(clickedDate);
  const isBeforeStart = clickedDay < toDay(start);
  // Clicking the end day again moves the start there, so that only this day is selected.
  const selectsOnlyEndDay = !!end && clickedDay === toDay(end);
  const mustMoveStart = isBeforeStart || selectsOnlyEndDay;
  if (mustMoveStart) return dates.with(startIndex, moveToDay(start, clickedDay));
  return end ? dates.with(endIndex, moveToDay(end, clickedDay)) : [start, clickedDate];
}

/** Returns which end of the selection the day is, or null if it is neither. */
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
 * Returns the day to focus when the user tabs into the calendar. This is the first of
 * `preferredDates` that is in the month, or else the month's first selectable day.
 */
export function getTabStopDay(
  month: CalendarMonth,
  { minDate, maxDate }: Pick<DatePickerItemConfig, 'minDate' | 'maxDate'>,
  preferredDates: DateList,
): number {
  const dateInMonth = preferredDates
    .filter(isDefined)
    .find((date) => toMonth(date) === formatMonth(month));
  const preferredDay = dateInMonth ? toDay(dateInMonth) : formatDay(month, 1);
  return readDayOfMonth(limitDay(preferredDay, minDate, maxDate));
}

/** Returns one background for each week that contains selected days. */
export function getSelectionBackgrounds(
  days: readonly (number | null)[],
  month: CalendarMonth,
  selectedDates: DateList | null,
  valueCount: number,
): DatePickerItemCalendarEffect[] {
  const selectedDays = (selectedDates ?? []).filter(isDefined).map(toDay);
  const firstDay = selectedDays.at(0);
  const lastDay = selectedDays.at(-1);
  const isIncomplete = selectedDays.length < valueCount;
  if (!firstDay || !lastDay || isIncomplete) return [];
  const isRangeOfOneDay = valueCount > 1 && firstDay === lastDay;
  if (isRangeOfOneDay) return [];

  const isSelected = (dayOfMonth: number | null) => {
    if (dayOfMonth === null) return false;
    const day = formatDay(month, dayOfMonth);
    return firstDay <= day && day <= lastDay;
  };
  const weekBackgrounds: DatePickerItemCalendarEffect[] = [];
  for (let weekStart = 0; weekStart < days.length; weekStart += daysInWeek) {
    const selectedColumns = days.slice(weekStart, weekStart + daysInWeek).map(isSelected);
    if (!selectedColumns.includes(true)) continue;
    const area = getGridArea(weekStart / daysInWeek, selectedColumns);
    weekBackgrounds.push({ area, style: 'all' });
  }

  const firstBackground = weekBackgrounds.at(0);
  const lastBackground = weekBackgrounds.at(-1);
  const continuesInNextMonth = toMonth(lastDay) > formatMonth(month);
  const beginsInEarlierMonth = toMonth(firstDay) < formatMonth(month);
  if (lastBackground && continuesInNextMonth) lastBackground.style = fadedOnRight;
  if (firstBackground && beginsInEarlierMonth) firstBackground.style = fadedOnLeft;
  return weekBackgrounds;
}

/** Returns the CSS `grid-area` from the first to the last selected column of a week. */
function getGridArea(weekIndex: number, selectedColumns: readonly boolean[]): string {
  const row = weekIndex + 2; // The first row contains the names of the weekdays
  const columnStart = selectedColumns.indexOf(true) + 1;
  const columnEnd = selectedColumns.lastIndexOf(true) + 2;
  return `${row} / ${columnStart} / ${row + 1} / ${columnEnd}`;
}

/** Returns a string like "Mar 5, 2026". */
const formatDayText = (date: DateText) => {
  const { year, month } = readMonth(date);
  return `${monthShortNames[month]} ${readDayOfMonth(date)}, ${year}`;
};

/** Returns a tooltip with the range that a click would select. The changed date is bold. */
export function getRangeTooltip(
  potentialDates: DateList,
  selectedDates: DateList | null,
): TooltipContent | null {
  const [start, end] = potentialDates;
  if (!start || !end) return null;
  const isStartChanged = !!selectedDates && start !== selectedDates[0];
  const isOnlyEndChanged = !!selectedDates && !isStartChanged && end !== selectedDates[1];
  const startText = isStartChanged ? `<b>${formatDayText(start)}</b>` : formatDayText(start);
  const endText = isOnlyEndChanged ? `<b>${formatDayText(end)}</b>` : formatDayText(end);
  const dayCount = Math.ceil(msBetweenClocks(start, end) / MS_IN_DAY);
  if (dayCount <= 1) return { body: 'Single day', note: startText };
  return { body: `${dayCount} days`, note: `${startText} – ${endText}` };
}
