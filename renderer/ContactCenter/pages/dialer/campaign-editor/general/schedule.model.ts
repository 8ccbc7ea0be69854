import { countWeekdays, daysBetween } from '@core/utils/date-utils.model';
import { addSecondsToClock } from '@core/utils/duration-format.model';
import type { IsoText } from '@core/utils/iso-text.model';
import type { BusinessDay, CampaignGeneralSettings } from '@data/campaigns/campaign.model';
import { DateTime } from 'luxon';

/** The days on which the campaign starts and ends. */
export type CampaignPeriod = Pick<CampaignGeneralSettings, 'start' | 'end'>;

const DAYS_IN_WEEK = 7;
const MONTHS_AHEAD = 3;

const showDay = (date: DateTime): IsoText | null => date.toISO();
const later = (a: DateTime, b: DateTime) => (a > b ? a : b);
const toIso = (date: DateTime) => date.toISO() ?? undefined;

/** Returns the date with the offset of the zone, in which the fields show its day. */
export const showIn = (zone: string, date: IsoText | undefined): IsoText | null =>
  (date && DateTime.fromISO(date, { zone }).toISO()) || null;

/** Returns the first moment of that calendar day in another zone. */
export const toStartOfDay = (date: IsoText | null | undefined, zone: string) => {
  if (!date) return undefined;
  return toIso(keepDay(date, zone).startOf('day'));
};

/** Returns the last moment of that calendar day in another zone. */
export const toEndOfDay = (date: IsoText | null | undefined, zone: string) => {
  if (!date) return undefined;
  return toIso(keepDay(date, zone).endOf('day'));
};

/** The days that can be picked: from today, and at most three months ahead. */
export function getPeriodLimits({ start, end }: CampaignPeriod, zone: string, now: DateTime) {
  const today = now.setZone(zone);
  const firstDay = start ? later(DateTime.fromISO(start, { zone }), today) : today;
  return {
    start: { min: showDay(today), max: end ?? showDay(today.plus({ months: MONTHS_AHEAD })) },
    end: {
      min: showDay(firstDay.plus({ days: 1 })),
      max: showDay(firstDay.plus({ months: MONTHS_AHEAD })),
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

/** A period shorter than a week leaves some of its days out. Expects 0 for Sunday. */
export function isDayInPeriod(day: number, { start, end }: CampaignPeriod, zone: string): boolean {
  if (!start || !end) return true;
  const days = daysBetween(start, end);
  if (days < 1 || days >= DAYS_IN_WEEK) return true;
  const [first, last] = [start, end].map(
    (date) => DateTime.fromISO(date, { zone }).weekday % DAYS_IN_WEEK, // Luxon counts Sunday as 7
  ) as [number, number];
  return first < last ? first <= day && day <= last : day <= last || first <= day;
}

/** Keeps the start of the day before its end. The other clock stays. */
export function enterClock(day: BusinessDay, field: 'start' | 'end', clock: string): BusinessDay {
  const entered = { ...day, [field]: clock };
  if (entered.start < entered.end) return entered;
  return field === 'start'
    ? { ...entered, start: addSecondsToClock(entered.end, -60) }
    : { ...entered, end: addSecondsToClock(entered.start, 60) };
}

const keepDay = (date: IsoText, zone: string) =>
  DateTime.fromISO(date, { setZone: true }).setZone(zone, { keepLocalTime: true });
