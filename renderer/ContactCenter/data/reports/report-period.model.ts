import type { IsoText } from '@core/utils/iso-text.model';
import {
  type DatePeriodDates,
  datePeriodPresets,
  type DatePeriodPresetId,
  defaultPresetGroups,
} from '@ui-kit/date-time/date-period-presets.model';

type PresetPeriod = { id: DatePeriodPresetId; timezoneId: string };
type CustomPeriod = {
  startDate: IsoText;
  endDate: IsoText;
  isFullDay: boolean;
  timezoneId: string;
};
export type ReportPeriod = PresetPeriod | CustomPeriod;

export const DEFAULT_PERIOD_ID: DatePeriodPresetId = '7days';

export const reportDatePresets = defaultPresetGroups;

export const isPresetPeriod = (period: ReportPeriod): period is PresetPeriod => 'id' in period;

/**
 * Returns the start and end date, or an empty list if the preset no longer exists. The dates of a
 * preset depend on the period's time zone.
 */
export function getPeriodDates(
  period: ReportPeriod,
  accountCreated: IsoText,
): DatePeriodDates | [] {
  if (!isPresetPeriod(period)) return [period.startDate, period.endDate];
  return datePeriodPresets.get(period.id)?.date(accountCreated, period.timezoneId) ?? [];
}
