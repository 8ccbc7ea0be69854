import type { PeriodUnit } from '@core/utils/period.model';

type PeriodUnitName = { name: string; label: string; type: PeriodUnit };

export const periodUnits: readonly PeriodUnitName[] = [
  { name: 'sec', label: 'seconds', type: 'seconds' },
  { name: 'min', label: 'minutes', type: 'minutes' },
  { name: 'hours', label: 'hours', type: 'hours' },
  { name: 'days', label: 'days', type: 'days' },
  { name: 'months', label: 'months', type: 'months' },
  { name: 'years', label: 'years', type: 'years' },
];

export type PeriodUnitLimits = Partial<Record<PeriodUnit, { min?: number; max?: number }>>;

export const periodUnitLimits: PeriodUnitLimits = {
  seconds: { min: 1, max: 59 },
  minutes: { min: 1, max: 59 },
  hours: { min: 1, max: 23 },
  days: { min: 1, max: 30 },
  months: { min: 1, max: 11 },
  years: { min: 1 },
};

/**
 * Returns the units from seconds up to `maxUnit`. If `maxUnit` is undefined, returns no units. If
 * `maxUnit` is not a known unit, returns all units.
 */
export function getOfferedUnits(maxUnit: string | undefined): readonly PeriodUnitName[] {
  if (maxUnit === undefined) return [];
  const last = periodUnits.findIndex(({ type }) => type === maxUnit);
  return last === -1 ? periodUnits : periodUnits.slice(0, last + 1);
}
