import { DateTime } from 'luxon';

const locale = { locale: 'en-US' };

/** Returns the day and time of the update, or just the date after more than 24 hours. */
export function getLastUpdateTimeString(time: string | null | undefined): string {
  const now = DateTime.now();
  const updateTime = time ? DateTime.fromISO(time) : now;
  const daysSinceUpdate = now.diff(updateTime, 'days').days;
  if (daysSinceUpdate < 1) {
    const day = updateTime.hasSame(now, 'day') ? 'Today' : 'Yesterday';
    return `${day}, ${updateTime.toLocaleString(DateTime.TIME_SIMPLE, locale)}`;
  }
  const format = daysSinceUpdate < 7 ? DateTime.DATE_MED_WITH_WEEKDAY : DateTime.DATE_FULL;
  return updateTime.toLocaleString(format, locale);
}
