import { combineDateAndTime, msBetweenClocks } from '@core/utils/date-utils.model';
import { MS_IN_DAY } from '@core/utils/time-units.model';
import { DateTime } from 'luxon';
import type { DatePeriodPreset, DatePeriodPresetId } from '../date-period-presets.model';
import { type DateList, type DateText, moveToDay, toDay } from '../days.model';

export type DateRangeSelection = {
  dates: DateList;
  fullDay: boolean;
  timezoneId: string;
  /** Null for a range that was set by hand. */
  periodId: DatePeriodPresetId | null;
};

/** What the user works on until it is applied. */
export type DateRangeDraft = {
  dates: DateList;
  isFullDay: boolean;
  /** A preset covers whole days, so there is none without `isFullDay`. */
  periodId: DatePeriodPresetId | null;
};

export const emptyDraft: DateRangeDraft = { dates: [], isFullDay: false, periodId: null };

/** Keeps what the clock shows. */
export const moveToZone = (dates: DateList, zone: string): DateList =>
  dates.map((date) => {
    if (!date || !zone) return date;
    const read = DateTime.fromISO(date, { setZone: true });
    return read.setZone(zone, { keepLocalTime: true }).toISO() ?? date;
  });

const coverWholeDays = (dates: DateList): DateList =>
  dates.map((date, index) => {
    const read = DateTime.fromISO(date ?? '', { setZone: true });
    return (index === 0 ? read.startOf('day') : read.endOf('day')).toISO();
  });

/** The end follows a later start. Within one day, the start's time gives way to the end's. */
function putInOrder([start, end]: DateList): DateList {
  if (!end) return start ? [start] : [];
  if (!start) return [null, end];
  const last = toDay(end) < toDay(start) ? moveToDay(end, toDay(start)) : end;
  const toClock = (date: DateText) => date.slice(0, 16);
  return [toClock(start) > toClock(last) ? combineDateAndTime(start, last) : start, last];
}

/** A change by hand ends the preset, and the full day that came with it. */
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

export const switchFullDay = (draft: DateRangeDraft, isFullDay: boolean): DateRangeDraft =>
  isFullDay
    ? { ...draft, isFullDay, dates: coverWholeDays(draft.dates) }
    : { ...draft, isFullDay, periodId: null };

/** Days have 24 hours here, so that "Last 30 days" are 30 also when the clock is changed. */
const isWithin = (start: DateText, end: DateText, days: number) =>
  msBetweenClocks(start, end) <= days * MS_IN_DAY;

/** No limit, or 0, allows everything; a limit also asks for both dates. */
export const isRangeAllowed = (
  [start, end]: DateList,
  limitInDays: number | null | undefined,
): boolean => !limitInDays || (!!start && !!end && isWithin(start, end, limitInDays));

/** "All time" is always offered. */
export const isPeriodAvailable = (
  { id, date }: DatePeriodPreset,
  limitInDays: number | null | undefined,
): boolean => !limitInDays || id === 'all-time' || isWithin(...date(), limitInDays);
