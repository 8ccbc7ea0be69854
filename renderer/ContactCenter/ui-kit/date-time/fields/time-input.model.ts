import { formatClock } from '@core/utils/duration-format.model';
import { limit } from '@core/utils/number-utils.model';
import { SECONDS_IN_MINUTE } from '@core/utils/time-units.model';
import { DateTime } from 'luxon';
import type { Segment } from './segments.model';

export type TimeField = 'hour' | 'minute';
export type Meridiem = 'AM' | 'PM';
/** A time on the 12-hour clock. Hour and minute are NaN while their field is empty. */
export type ClockTime = Record<TimeField, number> & { meridiem: Meridiem | null };

const labels: Record<TimeField, string> = { hour: 'Hour', minute: 'Minute' };
export const timeSegments: Segment[] = [
  { name: 'hour', testId: 'time-input-hour', label: labels.hour, hint: 'hh', length: 2 },
  { name: 'minute', testId: 'time-input-minute', label: labels.minute, hint: 'mm', length: 2 },
];

/** Reads the time as it is written, and ignores the date and the time zone. */
export const readTime = (text: string): DateTime =>
  DateTime.fromISO(text, { zone: 'utc', setZone: true });

/** Returns the minutes since midnight. */
export const toMinutes = ({ hour, minute }: DateTime): number => hour * 60 + minute;

/** Returns a string like "14:05:00". */
export const formatMinutes = (minutes: number): string =>
  formatClock(minutes * SECONDS_IN_MINUTE, { full: true });

export function toClockTime(value: string): ClockTime {
  const { hour, minute } = readTime(value);
  return { hour: hour % 12 || 12, minute, meridiem: hour < 12 ? 'AM' : 'PM' };
}

/**
 * Converts an hour typed in 24-hour format, for example 14 to 2 PM. Hours from 1 to 12 keep AM or
 * PM.
 */
function correctHour(hour: number): Partial<ClockTime> {
  if (hour <= 0 || hour === 24) return { hour: 12, meridiem: 'AM' };
  if (hour > 24) return { hour: 11, meridiem: 'PM' };
  return hour > 12 ? { hour: hour - 12, meridiem: 'PM' } : { hour };
}

/**
 * Corrects the hour or minute when the user leaves its field. An empty field is filled from
 * `previousTime`.
 */
export function correctTime(
  blurredField: TimeField,
  typedNumber: number,
  previousTime: string | null,
): Partial<ClockTime> {
  const isEmpty = Number.isNaN(typedNumber);
  const number = isEmpty ? readTime(previousTime ?? '')[blurredField] : typedNumber;
  if (Number.isNaN(number)) {
    const label = labels[blurredField];
    throw new Error(`[Control${label}]: ${label} is NaN`);
  }
  if (blurredField === 'hour') return correctHour(number);
  return { minute: limit(number, { min: 0, max: 59 }) };
}

type Bounds = { min: string | null | undefined; max: string | null | undefined };

/**
 * Returns the typed time, limited to `min` and `max`, or null while part of the time is missing.
 */
export function composeTime(
  { hour, minute, meridiem }: ClockTime,
  { min, max }: Bounds,
): string | null {
  if (Number.isNaN(hour) || Number.isNaN(minute) || !meridiem) return null;
  const hourIn24 = (hour % 12) + (meridiem === 'PM' ? 12 : 0);
  const typedMinutes = hourIn24 * 60 + minute;
  const minMinutes = min ? toMinutes(readTime(min)) : -Infinity;
  const maxMinutes = max ? toMinutes(readTime(max)) : Infinity;
  if (typedMinutes < minMinutes) return formatMinutes(minMinutes);
  if (typedMinutes > maxMinutes) return formatMinutes(maxMinutes);
  return formatMinutes(typedMinutes);
}
