import { DateTime, type DateTimeOptions } from 'luxon';
import { MS_IN_DAY, MS_IN_MINUTE, MS_IN_SECOND, SECONDS_IN_HOUR } from './time-units.model';

/** A date, or a string that `Date` can parse. */
type Moment = Date | string;
export type DatePeriod = 'today' | 'last7Days' | 'thisYear' | 'moreThanAYearAgo';
export type TimeUnit = 'milliseconds' | 'seconds' | 'minutes' | 'hours' | 'days';

/** One flag for each day of the week, starting with Sunday. */
export type WeekMask = readonly boolean[];

const msIn: Record<TimeUnit, number> = {
  milliseconds: 1,
  seconds: MS_IN_SECOND,
  minutes: MS_IN_MINUTE,
  hours: SECONDS_IN_HOUR * MS_IN_SECOND,
  days: MS_IN_DAY,
};

const invalidDate = (text: string) => new Error(`invalid date string: "${text}"`);

export function isValidDateString(text: string, { errorIfFailed = false } = {}): boolean {
  const isValid = !Number.isNaN(Date.parse(text));
  if (!isValid && errorIfFailed) throw invalidDate(text);
  return isValid;
}

export function readIso(text: string, options?: DateTimeOptions): DateTime<true> {
  const date = DateTime.fromISO(text, options);
  if (!date.isValid) throw invalidDate(text);
  return date;
}

/**
 * Returns a string such as "Jan 5, 2024, 09:07:03 AM". With `keepZone`, uses the offset of `text`.
 */
export const formatDateTimeLong = (text: string, locale?: string, keepZone = false): string =>
  readIso(text, { setZone: keepZone, locale }).toLocaleString({
    month: 'short',
    day: 'numeric',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
    second: '2-digit',
    hour12: true,
  });

export const addMilliseconds = (date: Date, amount = 1): Date => new Date(date.getTime() + amount);

export function addTimeUnits(date: Moment, unit: TimeUnit, amount: number): string {
  const time = new Date(date).getTime();
  if (Number.isNaN(time)) throw new Error('Invalid date provided');
  if (!Object.hasOwn(msIn, unit)) throw new Error(`Unsupported time unit: ${unit}`);
  return new Date(time + amount * msIn[unit]).toISOString();
}

export function msBetween(a: Moment, b: Moment): number {
  const difference = Math.abs(new Date(a).getTime() - new Date(b).getTime());
  if (Number.isNaN(difference)) throw new Error('Invalid date(s) provided');
  return difference;
}

/** Reads the local time from an ISO string and ignores its offset. */
function readLocalTime(text: string): Date {
  const clock = text.replace(/(?:Z|[+-]\d\d:\d\d)$/, '');
  return new Date(clock.includes('T') ? `${clock}Z` : clock);
}

/**
 * Returns the time between two ISO strings and ignores their offsets. A day therefore always has 24
 * hours, even when daylight saving time begins or ends.
 */
export const msBetweenClocks = (a: string, b: string): number =>
  msBetween(readLocalTime(a), readLocalTime(b));

export const secondsBetween = (a: Moment, b: Moment): number =>
  Math.floor(msBetween(a, b) / MS_IN_SECOND);

export function elapsedSince(date: Moment, unit: 'ms' | 's' = 's'): number {
  const elapsed = Date.now() - new Date(date).getTime();
  if (Number.isNaN(elapsed)) throw new Error(`invalid datestring: ${date}`);
  if (unit === 'ms') return elapsed;
  if (unit === 's') return Math.round(elapsed / MS_IN_SECOND);
  throw new Error(`unknown unit: ${unit}`);
}

type DateText = string | null | undefined;

/**
 * Compares two dates for sorting, the earliest first. Returns 0 if a date is missing, and -1 for
 * equal dates.
 */
export function compareDateStrings(a: DateText, b: DateText): number {
  if (!a || !b) return 0;
  return new Date(a) > new Date(b) ? 1 : -1;
}

/** Returns the number of days between two dates, rounded up. Returns 0 if a date is missing. */
export const daysBetween = (a: DateText, b: DateText): number =>
  a && b ? Math.ceil(msBetween(a, b) / MS_IN_DAY) : 0;

/** Counts the days from `a` to `b` whose weekday is set in the mask, including `a` and `b`. */
export function countWeekdays(a: DateText, b: DateText, mask?: WeekMask): number {
  if (!a || !b || !mask) return daysBetween(a, b);
  const dateA = readIso(a, { setZone: true });
  const dateB = readIso(b, { setZone: true });
  const [firstDate, lastDate] = dateA <= dateB ? [dateA, dateB] : [dateB, dateA];
  const dayCount = Math.floor(lastDate.endOf('day').diff(firstDate, 'days').days) + 1;

  const fullWeekCount = Math.floor(dayCount / 7);
  const matchingDaysPerWeek = mask.filter((isSet) => isSet).length;
  let matchingDayCount = fullWeekCount * matchingDaysPerWeek;
  const remainingDayCount = dayCount % 7;
  for (let offset = 0; offset < remainingDayCount; offset++) {
    const daysSinceSunday = (firstDate.weekday + offset) % 7;
    if (mask[daysSinceSunday]) matchingDayCount += 1;
  }
  return matchingDayCount;
}

/** Returns `text` unchanged, or the current time if `text` is in the future. */
export function clampToNow(text: string, zone: string): string {
  const now = DateTime.now().setZone(zone);
  return DateTime.fromISO(text, { zone }) > now ? (now.toISO() ?? text) : text;
}

/** Combines the day of `date` with the time of `time`, which may be a full date or just "09:30". */
export function combineDateAndTime(date: string, time: string): string {
  // Reads the time in UTC. In the user's time zone, 02:30 may not exist on the day when daylight
  // saving time begins.
  const { hour, minute, second } = readIso(time, { zone: 'utc', setZone: true });
  return readIso(date, { setZone: true }).set({ hour, minute, second }).toISO();
}

/** Returns whether all dates are on the same day in the user's time zone. */
export function isSameDay(...texts: string[]): boolean {
  if (texts.length < 2) throw new Error('At least two dates are required');
  const [firstDay, ...otherDays] = texts.map((text) => DateTime.fromISO(text).toISODate());
  return firstDay !== null && otherDays.every((day) => day === firstDay);
}

/** Returns whether the date is today in the time zone of `text`, not in the user's time zone. */
export function isToday(text: string): boolean {
  const date = DateTime.fromISO(text, { setZone: true });
  return date.isValid && date.toISODate() === DateTime.now().setZone(date.zone).toISODate();
}

const quarters = ['Q1: Jan – Mar,', 'Q2: Apr – Jun,', 'Q3: Jul – Sep,', 'Q4: Oct – Dec,'];

export function formatQuarter(value: DateTime | string): string {
  if (typeof value === 'string' && !isValidDateString(value)) {
    throw new Error(`invalide date string: ${value}`);
  }
  const date = typeof value === 'string' ? DateTime.fromISO(value) : value;
  if (!date.isValid) throw new Error('Invalid month');
  return `${quarters[date.quarter - 1]} ${date.toFormat('yyyy')}`;
}

/** Returns the period that contains the date, such as "last7Days", in the user's time zone. */
export const getDatePeriod = (date: Moment | null | undefined): DatePeriod | undefined =>
  createDatePeriodFinder()(date);

/**
 * Returns a function like `getDatePeriod` that is faster for many dates. The function remembers
 * today's date, so create a new one each day.
 */
export function createDatePeriodFinder(): typeof getDatePeriod {
  const now = DateTime.now();
  const todayStart = Number(now.startOf('day'));
  const todayEnd = Number(now.endOf('day'));
  const endOfDayOneWeekAgo = Number(now.minus({ days: 7 }).endOf('day'));
  const endOfDayOneYearAgo = Number(now.minus({ years: 1 }).endOf('day'));
  return (date) => {
    const time = date ? new Date(date).getTime() : NaN;
    if (Number.isNaN(time)) return undefined;
    if (time >= todayStart && time <= todayEnd) return 'today';
    if (time > endOfDayOneWeekAgo) return 'last7Days';
    return time >= endOfDayOneYearAgo ? 'thisYear' : 'moreThanAYearAgo';
  };
}

export function randomDate(period: 'day' | 'week'): Date;
export function randomDate(from?: Date, to?: Date): Date;
export function randomDate(
  periodOrStart: 'day' | 'week' | Date = new Date(0),
  end = new Date(),
): Date {
  if (periodOrStart === 'day') return randomDate(new Date(Date.now() - MS_IN_DAY));
  if (periodOrStart === 'week') return randomDate(new Date(Date.now() - 7 * MS_IN_DAY));
  if (!(periodOrStart instanceof Date)) throw new Error('unknown period');
  const startTime = periodOrStart.getTime();
  return new Date(startTime + Math.random() * (end.getTime() - startTime));
}
