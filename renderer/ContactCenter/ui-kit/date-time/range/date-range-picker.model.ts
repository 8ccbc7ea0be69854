import { combineDateAndTime, isToday, msBetweenClocks } from '@core/utils/date-utils.model';
import { MS_IN_DAY } from '@core/utils/time-units.model';
import { DateTime } from 'luxon';
import type { DatePeriodPreset, DatePeriodPresetId } from '../date-period-presets.model';
import { type DateList, type DateText, moveToDay, toDay } from '../days.model';

export type DateRangeSelection = {
  dates: DateList;
  fullDay: boolean;
  timezoneId: string;
  /** The selected preset. Null for a custom range. */
  periodId: DatePeriodPresetId | null;
};

/** A selection that the user hasn't applied yet. */
export type DateRangeDraft = {
  dates: DateList;
  isFullDay: boolean;
  /** Whether the end was limited to the current minute, because the range ends today. */
  isEndLimitedToNow: boolean;
  /** The selected preset. Presets cover whole days, so this is null if `isFullDay` is false. */
  periodId: DatePeriodPresetId | null;
};

export const emptyDraft: DateRangeDraft = {
  dates: [],
  isFullDay: false,
  isEndLimitedToNow: false,
  periodId: null,
};

/** Changes the time zone but keeps the local time: 9:00 in New York becomes 9:00 in Sydney. */
export const moveToZone = (dates: DateList, zone: string): DateList =>
  dates.map((date) => {
    if (!date || !zone) return date;
    const dateTime = DateTime.fromISO(date, { setZone: true });
    return dateTime.setZone(zone, { keepLocalTime: true }).toISO() ?? date;
  });

/** Converts a point in time to another time zone. A day without a time isn't converted. */
export function showInZone(date: DateText | null | undefined, zone: string): DateText | null {
  if (!date || toDay(date) === date || !zone) return date ?? null;
  return DateTime.fromISO(date, { zone }).toISO() ?? date;
}

const coverWholeDays = (dates: DateList): DateList =>
  dates.map((date, index) => {
    const dateTime = DateTime.fromISO(date ?? '', { setZone: true });
    return (index === 0 ? dateTime.startOf('day') : dateTime.endOf('day')).toISO();
  });

const toMinute = (date: DateText): string => date.slice(0, 16);

const endOfDay = (date: DateText): DateText =>
  DateTime.fromISO(date, { setZone: true }).endOf('day').toISO() ?? date;

/**
 * Returns whether the range's end was limited to the current minute. A limited end is at second 59,
 * and a typed end is at second 0. Also returns true for the end of a whole day, which does no harm.
 */
export const wasEndLimitedToNow = ([, end]: DateList): boolean =>
  !!end && DateTime.fromISO(end, { setZone: true }).second === 59;

/**
 * Makes sure that the range doesn't end before it starts. If the end was limited to the current
 * minute but is no longer today, replaces it with the end of its day.
 */
function putInOrder([start = null, end]: DateList, isEndLimitedToNow: boolean): DateList {
  if (!end) return start ? [start] : [];
  const endsOnEarlierDay = !!start && toDay(end) < toDay(start);
  const endOnAllowedDay = endsOnEarlierDay ? moveToDay(end, toDay(start)) : end;
  const isLimitObsolete = isEndLimitedToNow && !isToday(endOnAllowedDay);
  const newEnd = isLimitObsolete ? endOfDay(endOnAllowedDay) : endOnAllowedDay;
  const endsAtEarlierTime = !!start && toMinute(newEnd) < toMinute(start);
  const newStart = endsAtEarlierTime ? combineDateAndTime(start, toMinute(newEnd)) : start;
  return [newStart, newEnd];
}

/** Returns the selection that "Apply" uses. A single date is extended to the whole day. */
export function completeDraft(draft: DateRangeDraft): DateRangeDraft {
  const [start, end] = draft.dates;
  const isComplete = !!start && !!end;
  const singleDate = start ?? end;
  if (isComplete || !singleDate) return draft;
  return selectWholeDays({ ...draft, dates: [singleDate, singleDate] });
}

/** Replaces the dates and deselects the preset. `isFullDay` stays set only if the user chose it. */
export function editDates(draft: DateRangeDraft, dates: DateList): DateRangeDraft {
  const isPresetSelected = !!draft.periodId;
  const hasUserChosenFullDay = draft.isFullDay && !isPresetSelected;
  const orderedDates = putInOrder(dates, draft.isEndLimitedToNow);
  const end = orderedDates[1];
  return {
    dates: hasUserChosenFullDay ? coverWholeDays(orderedDates) : orderedDates,
    isFullDay: hasUserChosenFullDay,
    isEndLimitedToNow: draft.isEndLimitedToNow && !!end && isToday(end),
    periodId: null,
  };
}

/**
 * Applies a typed end time. `maxTime` is the current minute if the range ends today, and null
 * otherwise.
 */
export function editEndTime(
  draft: DateRangeDraft,
  [start, end]: readonly [DateText | null, DateText],
  time: string,
  maxTime: DateText | null,
): DateRangeDraft {
  const typedEnd = combineDateAndTime(end, time);
  const isEndLimitedToNow = !!maxTime && toMinute(typedEnd) === toMinute(maxTime);
  // A range that ends now includes the whole current minute.
  const endOfMinute = `${time.slice(0, 5)}:59`;
  const newEnd = isEndLimitedToNow ? combineDateAndTime(end, endOfMinute) : typedEnd;
  return editDates({ ...draft, isEndLimitedToNow }, [start, newEnd]);
}

/**
 * If the end was limited to the current minute, replaces it with the end of its day. If that day is
 * today, the time field limits the end again.
 */
export function replaceNowWithEndOfDay(draft: DateRangeDraft): DateRangeDraft {
  const [start = null, end] = draft.dates;
  if (!draft.isEndLimitedToNow || !end) return draft;
  return { ...draft, dates: [start, endOfDay(end)], isEndLimitedToNow: false };
}

/**
 * Applies the days that the user selects in the calendar. If the user selects a single day and
 * hasn't set any times, the range covers the whole day.
 */
export function selectDays(draft: DateRangeDraft, dates: DateList): DateRangeDraft {
  const editedDraft = editDates(draft, dates);
  const [start, end] = editedDraft.dates;
  const isSingleDay = !!start && !!end && toDay(start) === toDay(end);
  if (!isSingleDay) return editedDraft;
  const wholeDayDraft = selectWholeDays(editedDraft);
  const [dayStart, dayEnd] = wholeDayDraft.dates;
  const coversWholeDay = start === dayStart && end === dayEnd;
  const hasNoTimes = start === end || coversWholeDay;
  return hasNoTimes ? wholeDayDraft : editedDraft;
}

export const switchFullDay = (draft: DateRangeDraft, isFullDay: boolean): DateRangeDraft =>
  isFullDay ? selectWholeDays(draft) : { ...draft, isFullDay: false, periodId: null };

const selectWholeDays = (draft: DateRangeDraft): DateRangeDraft => ({
  ...draft,
  isFullDay: true,
  isEndLimitedToNow: false,
  dates: coverWholeDays(draft.dates),
});

/**
 * Compares local times. Otherwise "Last 30 days" would be an hour too long when the clocks go back.
 */
const isWithin = (start: DateText, end: DateText, days: number) =>
  msBetweenClocks(start, end) <= days * MS_IN_DAY;

/** Returns whether the range is within the limit. If there is a limit, both dates must be set. */
export const isRangeAllowed = (
  [start, end]: DateList,
  limitInDays: number | null | undefined,
): boolean => !limitInDays || (!!start && !!end && isWithin(start, end, limitInDays));

/** Returns whether the preset is within the limit. "All time" is always available. */
export const isPeriodAvailable = (
  { id, date }: DatePeriodPreset,
  limitInDays: number | null | undefined,
  zone: string,
): boolean => !limitInDays || id === 'all-time' || isWithin(...date(undefined, zone), limitInDays);
