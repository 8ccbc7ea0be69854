import { combineDateAndTime, isToday, msBetweenClocks } from '@core/utils/date-utils.model';
import { MS_IN_DAY } from '@core/utils/time-units.model';
import { DateTime } from 'luxon';
import type { DatePeriodPreset, DatePeriodPresetId } from '../date-period-presets.model';
import { type DateList, type DateText, moveToDay, toDay } from '../days.model';

export type DateRangeSelection = {
  dates: DateList;
  fullDay: boolean;
  timezoneId: string;
  /** Null for a custom range. */
  periodId: DatePeriodPresetId | null;
};

/** The selection before it is applied. */
export type DateRangeDraft = {
  dates: DateList;
  isFullDay: boolean;
  /** Presets cover whole days, so this is null without `isFullDay`. */
  periodId: DatePeriodPresetId | null;
};

export const emptyDraft: DateRangeDraft = { dates: [], isFullDay: false, periodId: null };

/** Changes the time zone and keeps the local time. */
export const moveToZone = (dates: DateList, zone: string): DateList =>
  dates.map((date) => {
    if (!date || !zone) return date;
    const read = DateTime.fromISO(date, { setZone: true });
    return read.setZone(zone, { keepLocalTime: true }).toISO() ?? date;
  });

/** Returns the same instant in the time zone. A day without a time stays. */
export function showInZone(date: DateText | null | undefined, zone: string): DateText | null {
  if (!date || toDay(date) === date || !zone) return date ?? null;
  return DateTime.fromISO(date, { zone }).toISO() ?? date;
}

const coverWholeDays = (dates: DateList): DateList =>
  dates.map((date, index) => {
    const read = DateTime.fromISO(date ?? '', { setZone: true });
    return (index === 0 ? read.startOf('day') : read.endOf('day')).toISO();
  });

const toMinute = (date: DateText): string => date.slice(0, 16);

/**
 * Sets the time of the end. The last second of its minute tells an end at the present minute, where
 * today stops by itself, from one that was typed.
 */
export function setEndTime(
  end: DateText,
  time: string,
  now: DateText | null | undefined,
): DateText {
  const changed = combineDateAndTime(end, time);
  return now && toMinute(changed) === toMinute(now)
    ? combineDateAndTime(end, `${time.slice(0, 5)}:59`)
    : changed;
}

/** Gives an end that today has cut short the whole day again. */
export function restoreEnd(end: DateText): DateText {
  const read = DateTime.fromISO(end, { setZone: true });
  return read.second === 59 ? (read.endOf('day').toISO() ?? end) : end;
}

const completeEnd = (end: DateText): DateText => (isToday(end) ? end : restoreEnd(end));

/** Moves the end to a later start. On the same day the start time is limited to the end time. */
function putInOrder([start, end]: DateList): DateList {
  if (!end) return start ? [start] : [];
  if (!start) return [null, completeEnd(end)];
  const last = completeEnd(toDay(end) < toDay(start) ? moveToDay(end, toDay(start)) : end);
  return [
    toMinute(start) > toMinute(last) ? combineDateAndTime(start, toMinute(last)) : start,
    last,
  ];
}

/** Returns the selection as it is applied. A single date stands for its whole day. */
export function completeDraft(draft: DateRangeDraft): DateRangeDraft {
  const [start, end] = draft.dates;
  const day = start ?? end;
  return !day || (start && end) ? draft : switchFullDay({ ...draft, dates: [day, day] }, true);
}

/** Editing the dates resets the preset and the full day that it set. */
export function editDates(
  { isFullDay, periodId }: DateRangeDraft,
  dates: DateList,
): DateRangeDraft {
  const staysFullDay = isFullDay && !periodId;
  const ordered = putInOrder(dates);
  return {
    dates: staysFullDay ? coverWholeDays(ordered) : ordered,
    isFullDay: staysFullDay,
    periodId: null,
  };
}

/** Selects days in the calendar. A single day is selected as a whole, unless it has times. */
export function selectDays(draft: DateRangeDraft, dates: DateList): DateRangeDraft {
  const edited = editDates(draft, dates);
  const [start, end] = edited.dates;
  if (!start || !end || toDay(start) !== toDay(end)) return edited;
  const wholeDay = switchFullDay(edited, true);
  const hasTimes = start !== end && String(edited.dates) !== String(wholeDay.dates);
  return hasTimes ? edited : wholeDay;
}

export const switchFullDay = (draft: DateRangeDraft, isFullDay: boolean): DateRangeDraft =>
  isFullDay
    ? { ...draft, isFullDay, dates: coverWholeDays(draft.dates) }
    : { ...draft, isFullDay, periodId: null };

/** Counts days of 24 hours, so that a clock change doesn't affect "Last 30 days". */
const isWithin = (start: DateText, end: DateText, days: number) =>
  msBetweenClocks(start, end) <= days * MS_IN_DAY;

/** Without a limit every range is allowed. With one, both dates are required. */
export const isRangeAllowed = (
  [start, end]: DateList,
  limitInDays: number | null | undefined,
): boolean => !limitInDays || (!!start && !!end && isWithin(start, end, limitInDays));

/** "All time" is always offered. */
export const isPeriodAvailable = (
  { id, date }: DatePeriodPreset,
  limitInDays: number | null | undefined,
  zone: string,
): boolean => !limitInDays || id === 'all-time' || isWithin(...date(undefined, zone), limitInDays);
