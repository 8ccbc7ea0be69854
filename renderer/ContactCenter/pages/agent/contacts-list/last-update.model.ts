import { DateTime } from 'luxon';

const locale = { locale: 'en-US' };

/** Returns the day and time of an update in the last 24 hours, or just the date of an older one. */
export function getLastUpdateTimeString(time: string | null | undefined): string {
  const now = DateTime.now();
  const update = time ? DateTime.fromISO(time) : now;
  const days = now.diff(update, 'days').days;
  if (days < 1) {
    const day = update.hasSame(now, 'day') ? 'Today' : 'Yesterday';
    return `${day}, ${update.toLocaleString(DateTime.TIME_SIMPLE, locale)}`;
  }
  const format = days < 7 ? DateTime.DATE_MED_WITH_WEEKDAY : DateTime.DATE_FULL;
  return update.toLocaleString(format, locale);
}
