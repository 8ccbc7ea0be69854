import { limit } from './number-utils.model';
import {
  SECONDS_IN_DAY,
  SECONDS_IN_HOUR,
  SECONDS_IN_MINUTE,
  SECONDS_IN_MONTH,
  SECONDS_IN_YEAR,
} from './time-units.model';

type Seconds = number | null | undefined;

/** Returns a string such as "05:07". If there are hours, or with `full`, returns "01:05:07". */
export function formatClock(seconds: Seconds, { full = false } = {}): string {
  const totalSeconds = Math.round(Math.abs(seconds || 0));
  const hours = Math.floor(totalSeconds / SECONDS_IN_HOUR);
  const minutes = Math.floor(totalSeconds / SECONDS_IN_MINUTE) % 60;
  const minutesAndSeconds = [minutes, totalSeconds % 60];
  const parts = full || hours > 0 ? [hours, ...minutesAndSeconds] : minutesAndSeconds;
  const clock = parts.map((part) => String(part).padStart(2, '0')).join(':');
  const isNegative = totalSeconds > 0 && Number(seconds) < 0;
  return isNegative ? `-${clock}` : clock;
}

/** Returns the number of seconds in a string such as "1:05:30", "5:30" or "30". */
export function parseClock(clock: string): number {
  const [seconds = 0, minutes = 0, hours = 0] = clock
    .split(':')
    .map((part) => Number.parseInt(part, 10) || 0)
    .reverse();
  return hours * SECONDS_IN_HOUR + minutes * SECONDS_IN_MINUTE + seconds;
}

/**
 * Adds seconds to a time of day, such as "23:50:00". By default, a result after midnight becomes
 * "23:59:59". If `isClamped` is false, the result is a time on the next day, such as "00:10:00".
 */
export function addSecondsToClock(clock: string, seconds: number, isClamped = true): string {
  const totalSeconds = parseClock(clock) + seconds;
  const passedDayCount = Math.floor(totalSeconds / SECONDS_IN_DAY);
  const secondsOfDay = isClamped
    ? limit(totalSeconds, { min: 0, max: SECONDS_IN_DAY - 1 })
    : totalSeconds - passedDayCount * SECONDS_IN_DAY;
  return formatClock(secondsOfDay, { full: true });
}

const wordsFor: [seconds: number, one: string, many: string][] = [
  [SECONDS_IN_YEAR, 'year ', 'years '],
  [SECONDS_IN_MONTH, 'month ', 'months '],
  [SECONDS_IN_DAY, 'day ', 'days '],
  [SECONDS_IN_HOUR, 'hour ', 'hours '],
  [SECONDS_IN_MINUTE, 'min ', 'min '],
  [1, 'sec', 'sec'],
];

/** Returns, for example, "1 day 2 hours 5 min 1 sec", or "5 min " with a space at the end. */
export function formatDurationWords(seconds: Seconds): string {
  let remainingSeconds = Math.round(seconds || 0);
  let words = '';
  for (const [unit, one, many] of wordsFor) {
    const count = Math.floor(remainingSeconds / unit);
    if (count > 0) words += `${count} ${count === 1 ? one : many}`;
    remainingSeconds %= unit;
  }
  return words;
}

/**
 * Returns "2d 5h", "1h 5m" or "05:07", for example. With `full`, returns "2 days" or "01:05:07".
 */
export function formatDurationShort(seconds: Seconds, { full = false } = {}): string {
  const total = Math.max(0, Math.round(seconds || 0));
  const days = Math.floor(total / SECONDS_IN_DAY);
  const hours = Math.floor(total / SECONDS_IN_HOUR) % 24;
  if (days > 999) return '999d+';
  if (days && full) return days === 1 ? '1 day' : `${days} days`;
  if (days) return `${days}d ${hours}h`;
  if (hours && !full) return `${hours}h ${Math.floor(total / SECONDS_IN_MINUTE) % 60}m`;
  return formatClock(total, { full });
}
