import { DateTime, Settings } from 'luxon';

/** An ISO string with an offset, such as "2026-03-05T16:30:12Z". */
const timeWithOffset = /^\d{4}-\d\d-\d\dT[\d:.]+(Z|[+-]\d\d:\d\d)$/;

function readDate(
  value: Date | DateTime | string | null | undefined,
  zone: string,
  keepLocalTime: boolean,
): DateTime | undefined {
  if (value instanceof Date) return DateTime.fromJSDate(value);
  if (DateTime.isDateTime(value)) return value;
  if (typeof value !== 'string') return undefined;
  // Avoids `DateTime.fromISO` if possible, because it is too slow for lists with hundreds of dates.
  const canParseFast = !keepLocalTime && timeWithOffset.test(value);
  if (canParseFast) return DateTime.fromMillis(Date.parse(value), { zone });
  return DateTime.fromISO(value, { setZone: true });
}

/**
 * Formats a date, by default in a short format and in the user's time zone. Returns "" for an
 * invalid date. With `keepLocalTime`, shows the time as it is written in `value`.
 */
export function formatUserDate(
  value: Date | DateTime | string | null | undefined,
  format?: string,
  zone = 'default',
  keepLocalTime = false,
): string {
  const date = readDate(value, zone, keepLocalTime);
  if (!date?.isValid) return '';
  const localDate = date.setZone(zone, { keepLocalTime });
  return format ? localDate.toFormat(format) : localDate.toLocaleString(DateTime.DATE_SHORT);
}

/** Some browsers put a special, narrow space before "AM". */
const replaceNarrowSpaces = (text: string): string => text.replace(/\s/g, ' ');

/** Returns a function that formats times. Caches the `Intl` formats, which are slow to create. */
function createTimeFormatter(options: Intl.DateTimeFormatOptions) {
  const formatsByZone = new Map<string, Intl.DateTimeFormat>();
  return (time: number, timeZone: string): string => {
    let format = formatsByZone.get(timeZone);
    if (!format) {
      format = new Intl.DateTimeFormat('en-US', { ...options, timeZone });
      formatsByZone.set(timeZone, format);
    }
    return replaceNarrowSpaces(format.format(time));
  };
}

const formatTimeOfDay = createTimeFormatter({ hour: '2-digit', minute: '2-digit' });
const formatDateAndTime = createTimeFormatter({
  year: 'numeric',
  month: 'short',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
});

/**
 * Returns a string such as "Mar 5, 2026, 04:30:12 PM". This is much faster than `formatUserDate`,
 * which matters in long reports.
 */
export function formatExactTime(value: Date | DateTime | string, zone: string): string {
  if (typeof value === 'string' && !timeWithOffset.test(value)) {
    return formatUserDate(value, 'MMM d, yyyy, hh:mm:ss a', zone);
  }
  const time = typeof value === 'string' ? Date.parse(value) : value.valueOf();
  return Number.isNaN(time) ? '' : formatDateAndTime(time, zone);
}

/**
 * Returns the time of day in the user's time zone, such as "04:30 PM". This is much faster than
 * `formatUserDate`, which matters in a conversation with hundreds of messages.
 */
export function formatUserTime(value: Date | string | null | undefined): string {
  const time = value ? new Date(value).getTime() : NaN;
  return Number.isNaN(time) ? '' : formatTimeOfDay(time, Settings.defaultZone.name);
}
