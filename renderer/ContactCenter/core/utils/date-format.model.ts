import { DateTime, Settings } from 'luxon';

/** A text that means the same moment everywhere. */
const exactTime = /^\d{4}-\d\d-\d\dT[\d:.]+(Z|[+-]\d\d:\d\d)$/;

/**
 * Returns an empty text for anything that is no date. Without a format the date is short, without
 * a zone it is that of the user.
 */
export function formatUserDate(
  value: Date | DateTime | string | null | undefined,
  format?: string,
  zone = 'default',
  keepLocalTime = false,
): string {
  let date: DateTime | undefined;
  if (!keepLocalTime && typeof value === 'string' && exactTime.test(value)) {
    // Luxon takes much longer to read a text, and lists write hundreds of them at once.
    date = DateTime.fromMillis(Date.parse(value), { zone });
  } else if (value instanceof Date) date = DateTime.fromJSDate(value);
  else if (typeof value === 'string') date = DateTime.fromISO(value, { setZone: true });
  else if (DateTime.isDateTime(value)) date = value;
  if (!date?.isValid) return '';
  const localDate = date.setZone(zone, { keepLocalTime });
  return format ? localDate.toFormat(format) : localDate.toLocaleString(DateTime.DATE_SHORT);
}

/** Returns a function that writes a moment. Its formats are kept, since they are slow to create. */
function createFormat(options: Intl.DateTimeFormatOptions) {
  const formats = new Map<string, Intl.DateTimeFormat>();
  return (time: number, timeZone: string): string => {
    let format = formats.get(timeZone);
    if (!format) {
      format = new Intl.DateTimeFormat('en-US', { ...options, timeZone });
      formats.set(timeZone, format);
    }
    // The platform may put a narrow blank before "AM".
    return format.format(time).replace(/\s/g, ' ');
  };
}

const writeClock = createFormat({ hour: '2-digit', minute: '2-digit' });
const writeExactTime = createFormat({
  year: 'numeric',
  month: 'short',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
});

/**
 * Returns a moment as "Mar 5, 2026, 04:30:12 PM". It takes a fraction of the time of
 * `formatUserDate`, since a report writes dozens of them at once.
 */
export function formatExactTime(value: Date | DateTime | string, zone: string): string {
  if (typeof value === 'string' && !exactTime.test(value)) {
    return formatUserDate(value, 'MMM d, yyyy, hh:mm:ss a', zone);
  }
  const time = typeof value === 'string' ? Date.parse(value) : value.valueOf();
  return Number.isNaN(time) ? '' : writeExactTime(time, zone);
}

/**
 * Returns the time of day in the zone of the user, as "04:30 PM". It takes a fraction of the time of
 * `formatUserDate`, since a conversation writes hundreds of them at once.
 */
export function formatUserTime(value: Date | string | null | undefined): string {
  const time = value ? new Date(value).getTime() : NaN;
  return Number.isNaN(time) ? '' : writeClock(time, Settings.defaultZone.name);
}
