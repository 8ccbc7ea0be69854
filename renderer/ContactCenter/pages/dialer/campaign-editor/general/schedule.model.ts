import { countWeekdays, daysBetween } from '@core/utils/date-utils.model';
import { addSecondsToClock } from '@core/utils/duration-format.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { SECONDS_IN_MINUTE } from '@core/utils/time-units.model';
import type { BusinessDay, CampaignGeneralSettings } from '@data/campaigns/campaign.model';
import { DateTime } from 'luxon';

export type CampaignPeriod = Pick<CampaignGeneralSettings, 'start' | 'end'>;

const DAYS_IN_WEEK = 7;
const MONTHS_AHEAD = 3;

const toIsoText = (date: DateTime): IsoText | null => date.toISO();
const later = (a: DateTime, b: DateTime) => (a > b ? a : b);

/** Converts a date to the given time zone, so that date fields show the day in that time zone. */
export const toZone = (zone: string, date: IsoText | undefined): IsoText | null =>
  (date && DateTime.fromISO(date, { zone }).toISO()) || null;

/**
 * Returns the start of the date's calendar day in the given time zone. For example, May 5 in New
 * York becomes the start of May 5 in London.
 */
export const toStartOfDay = (date: IsoText | null | undefined, zone: string) => {
  if (!date) return undefined;
  return moveDayToZone(date, zone).startOf('day').toISO() ?? undefined;
};

/** Like `toStartOfDay`, but returns the end of the day. */
export const toEndOfDay = (date: IsoText | null | undefined, zone: string) => {
  if (!date) return undefined;
  return moveDayToZone(date, zone).endOf('day').toISO() ?? undefined;
};

/** Returns the earliest and latest day that the user can pick for the campaign's start and end. */
export function getPeriodLimits({ start, end }: CampaignPeriod, zone: string, now: DateTime) {
  const today = now.setZone(zone);
  const earliestStart = start ? later(DateTime.fromISO(start, { zone }), today) : today;
  return {
    start: { min: toIsoText(today), max: end ?? toIsoText(today.plus({ months: MONTHS_AHEAD })) },
    end: {
      min: toIsoText(earliestStart.plus({ days: 1 })),
      max: toIsoText(earliestStart.plus({ months: MONTHS_AHEAD })),
    },
  };
}

export function countBusinessDays(
  { start, end }: CampaignPeriod,
  week: readonly BusinessDay[],
): number {
  if (!start || !end) return 0;
  return countWeekdays(
    start,
    end,
    week.map(({ isEnabled }) => isEnabled),
  );
}

/**
 * Returns whether the campaign's period includes the weekday, where Sunday is 0. For a period of a
 * single day, returns true for every weekday.
 */
export function isDayInPeriod(day: number, { start, end }: CampaignPeriod, zone: string): boolean {
  if (!start || !end) return true;
  const periodDays = daysBetween(start, end);
  const isShorterThanWeek = periodDays >= 1 && periodDays < DAYS_IN_WEEK;
  if (!isShorterThanWeek) return true;
  // Luxon counts Sunday as 7.
  const toWeekday = (date: IsoText) => DateTime.fromISO(date, { zone }).weekday % DAYS_IN_WEEK;
  const firstWeekday = toWeekday(start);
  const lastWeekday = toWeekday(end);
  const isUnrestrictedSingleDay = firstWeekday === lastWeekday;
  if (isUnrestrictedSingleDay) return true;
  const endsInNextWeek = lastWeekday < firstWeekday;
  return endsInNextWeek
    ? day >= firstWeekday || day <= lastWeekday
    : day >= firstWeekday && day <= lastWeekday;
}

/**
 * Changes the start or the end of the business hours. A start that is too late becomes one minute
 * before the end. An end that is too early becomes one minute after the start.
 */
export function changeBusinessTime(
  day: BusinessDay,
  field: 'start' | 'end',
  time: string,
): BusinessDay {
  const changedDay = { ...day, [field]: time };
  if (changedDay.start < changedDay.end) return changedDay;
  return field === 'start'
    ? { ...day, start: addSecondsToClock(day.end, -SECONDS_IN_MINUTE) }
    : { ...day, end: addSecondsToClock(day.start, SECONDS_IN_MINUTE) };
}

const moveDayToZone = (date: IsoText, zone: string) =>
  DateTime.fromISO(date, { setZone: true }).setZone(zone, { keepLocalTime: true });
