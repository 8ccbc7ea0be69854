/*
 * Turns an age in milliseconds into a phrase, rounding down to whole units.
 */
import { MS_IN_DAY, MS_IN_MINUTE } from '@core/utils/time-units.model';

const MS_IN_HOUR = 60 * MS_IN_MINUTE;

/** Returns a string such as "Created 5 minutes ago". */
export function describeAge(ms: number): string {
  if (ms < MS_IN_MINUTE) return 'Created just now';
  if (ms < MS_IN_HOUR) return `Created ${Math.floor(ms / MS_IN_MINUTE)} minutes ago`;
  // An age of 150 minutes gives "about 2 hours".
  if (ms < MS_IN_DAY) return `Created about ${Math.floor(ms / MS_IN_HOUR)} hours ago`;
  return 'Created more than 24 hours ago';
}
