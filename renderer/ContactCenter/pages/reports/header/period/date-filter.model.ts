import { arraysEqual } from '@core/utils/array-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import {
  getPeriodDates,
  isPresetPeriod,
  type ReportPeriod,
} from '@data/reports/report-period.model';
import type { DateRangeSelection } from '@ui-kit/date-time/range/date-range-picker.model';
import { DateTime } from 'luxon';

const dayFormat = 'MMM d, yyyy';
const timeFormat = 'hh:mm a';
const dayAndTimeFormat = `${dayFormat}, ${timeFormat}`;

/**
 * Formats the period in its own time zone. If the period starts and ends on the same day, the date
 * appears only once.
 */
export function describePeriod(period: ReportPeriod, accountCreated: IsoText): string {
  const [start, end] = getPeriodDates(period, accountCreated).map((date) =>
    DateTime.fromISO(date, { setZone: true, locale: 'en-US' }),
  );
  if (!start?.isValid || !end?.isValid) return '';
  const isSameDay = start.toISODate() === end.toISODate();
  if (isPresetPeriod(period) || period.isFullDay) {
    const startDay = start.toFormat(dayFormat);
    return isSameDay ? startDay : `${startDay} – ${end.toFormat(dayFormat)}`;
  }
  const startText = start.toFormat(dayAndTimeFormat);
  if (!isSameDay) return `${startText} – ${end.toFormat(dayAndTimeFormat)}`;
  const endTime = end.toFormat(timeFormat);
  const isSameTime = start.toFormat(timeFormat) === endTime;
  return isSameTime ? startText : `${startText} – ${endTime}`;
}

/** Returns whether the periods have the same dates. Their time zones may differ. */
export function hasDefaultDates(
  period: ReportPeriod,
  defaultPeriod: ReportPeriod,
  accountCreated: IsoText,
): boolean {
  const defaultPeriodInSameZone = { ...defaultPeriod, timezoneId: period.timezoneId };
  const dates: readonly string[] = getPeriodDates(period, accountCreated);
  const defaultDates: readonly string[] = getPeriodDates(defaultPeriodInSameZone, accountCreated);
  return arraysEqual(dates, defaultDates);
}

/** Converts the date picker's values to a period, or to null if the user has selected no dates. */
export function toPeriod({
  dates: [startDate, endDate],
  fullDay: isFullDay,
  periodId,
  timezoneId,
}: DateRangeSelection): ReportPeriod | null {
  if (periodId) return { id: periodId, timezoneId };
  return startDate && endDate ? { startDate, endDate, isFullDay, timezoneId } : null;
}
