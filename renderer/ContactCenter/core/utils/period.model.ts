/*
 * Converts between seconds and counted units through one table of unit lengths. Rounding up means
 * that a round trip can add time: 61 seconds become 2 minutes, which convert back to 120.
 */
import {
  SECONDS_IN_DAY,
  SECONDS_IN_HOUR,
  SECONDS_IN_MINUTE,
  SECONDS_IN_MONTH,
  SECONDS_IN_YEAR,
} from './time-units.model';

export type PeriodUnit = 'seconds' | 'minutes' | 'hours' | 'days' | 'months' | 'years';
export type PeriodUnitValue = { type: PeriodUnit; value: number };

const secondsIn: Record<PeriodUnit, number> = {
  seconds: 1,
  minutes: SECONDS_IN_MINUTE,
  hours: SECONDS_IN_HOUR,
  days: SECONDS_IN_DAY,
  months: SECONDS_IN_MONTH,
  years: SECONDS_IN_YEAR,
};

export function periodToSeconds({ type, value }: PeriodUnitValue): number {
  // Without this check, an unknown unit would give NaN.
  if (!Object.hasOwn(secondsIn, type)) throw new Error(`unknown unit type: "${type}"`);
  return value * secondsIn[type];
}

/** Converts seconds to the largest unit that fits, and rounds up: 90 seconds become 2 minutes. */
export function secondsToPeriod(seconds: number): PeriodUnitValue {
  // The order matters, since `find` takes the first unit that fits. Months and years are never
  // chosen.
  const units: PeriodUnit[] = ['days', 'hours', 'minutes'];
  const type = units.find((unit) => seconds >= secondsIn[unit]);
  return type ? { type, value: Math.ceil(seconds / secondsIn[type]) } : secondsPeriod(seconds);
}

export const secondsPeriod = (value: number): PeriodUnitValue => ({ type: 'seconds', value });
