/*
 * Formats phone numbers, durations, dates and figures as text for exported files, without keeping
 * any state.
 */
import { DateTime } from 'luxon';
import { type Scenario } from '../scenario/scenario.ts';

/**
 * "12025550123" becomes "+1 202 555 0123". Anything other than 11 digits with an optional plus is
 * returned unchanged.
 */
export const formatPhone = (number: string): string =>
  number.replace(/^\+?(\d)(\d{3})(\d{3})(\d{4})$/, '+$1 $2 $3 $4');

/**
 * A number without a label is shown alone, without a leading space.
 */
export const formatNumberOfCompany = ({ numbers }: Scenario, number: string): string =>
  [numbers.get(number)?.label, formatPhone(number)].filter(Boolean).join(' ');

/**
 * For example, -90 becomes "-00:01:30". Hours aren't limited to two digits.
 */
export const formatDuration = (seconds: number): string => {
  const whole = Math.round(Math.abs(seconds));
  const clock = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60]
    .map((part) => String(part).padStart(2, '0'))
    .join(':');
  // A value such as -0.4 rounds to zero and gets no minus sign.
  return seconds < 0 && whole > 0 ? `-${clock}` : clock;
};

export const formatTime = (time: Date, zone = 'UTC'): string =>
  DateTime.fromJSDate(time, { zone }).toFormat('MMM d, yyyy, hh:mm:ss a', { locale: 'en-US' });

export const formatDay = (isoText: string, zone: string): string =>
  DateTime.fromISO(isoText, { zone }).toFormat('MMM d, yyyy', { locale: 'en-US' });

/** Rounds to at most two decimal places. */
export const formatFigure = (figure: number): string => String(Math.round(figure * 100) / 100);
