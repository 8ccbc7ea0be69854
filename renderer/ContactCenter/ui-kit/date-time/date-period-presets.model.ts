import { readIso } from '@core/utils/date-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { DateTime } from 'luxon';

export type DatePeriodPresetId =
  | 'today'
  | 'yesterday'
  | '7days'
  | '30days'
  | 'week'
  | 'month'
  | '14days'
  | '28days'
  | '90days'
  | '180days'
  | 'all-time';

export type DatePeriodDates = [start: IsoText, end: IsoText];

export type DatePeriodPreset = {
  id: DatePeriodPresetId;
  name: string;
  /** Whether the period includes today, so that reloading a report can bring new data. */
  refreshable?: boolean;
  /**
   * Returns the start and the end of the period. `timezoneId` defaults to the user's time zone.
   * Only "all-time" needs `accountCreated`.
   */
  date(accountCreated?: string | null, timezoneId?: string | null): DatePeriodDates;
};

type GetDates = DatePeriodPreset['date'];

const wholeDays = (first: DateTime<true>, last: DateTime<true>): DatePeriodDates => [
  first.startOf('day').toISO(),
  last.endOf('day').toISO(),
];

/**
 * Returns the current time in the given time zone. If the id is empty or unknown, returns the time
 * in the user's time zone.
 */
function nowIn(timezoneId: string | null | undefined): DateTime<true> {
  const now = DateTime.now();
  const moved = now.setZone(timezoneId || undefined);
  return moved.isValid ? moved : now;
}

const lastDays =
  (count: number | ((today: DateTime) => number)): GetDates =>
  (_, timezoneId) => {
    const today = nowIn(timezoneId);
    const days = typeof count === 'number' ? count : count(today);
    return wholeDays(today.minus({ days: days - 1 }), today);
  };

const presets: DatePeriodPreset[] = [
  { id: 'today', name: 'Today', refreshable: true, date: lastDays(1) },
  {
    id: 'yesterday',
    name: 'Yesterday',
    date: (_, timezoneId) => {
      const yesterday = nowIn(timezoneId).minus({ days: 1 });
      return wholeDays(yesterday, yesterday);
    },
  },
  { id: '7days', name: 'Last 7 days', refreshable: true, date: lastDays(7) },
  { id: '30days', name: 'Last 30 days', refreshable: true, date: lastDays(30) },
  {
    id: 'week',
    name: 'This week',
    refreshable: true,
    // Weeks begin on Sunday, which is weekday 7.
    date: lastDays(({ weekday }) => (weekday % 7) + 1),
  },
  {
    id: 'month',
    name: 'This month',
    refreshable: true,
    date: lastDays(({ day }) => day),
  },
  { id: '14days', name: 'Last 14 Days', refreshable: true, date: lastDays(14) },
  { id: '28days', name: 'Last 28 Days', refreshable: true, date: lastDays(28) },
  { id: '90days', name: 'Last 90 Days', refreshable: true, date: lastDays(90) },
  { id: '180days', name: 'Last 180 Days', refreshable: true, date: lastDays(180) },
  {
    id: 'all-time',
    name: 'All time',
    refreshable: true,
    date: (accountCreated, timezoneId) => {
      if (!accountCreated) throw new Error('start date is required for "All time" period');
      const now = nowIn(timezoneId);
      return wholeDays(readIso(accountCreated, { zone: now.zone }), now);
    },
  },
];

/**
 * The keys have the type `string` instead of `DatePeriodPresetId`, because stored preferences may
 * contain a preset that no longer exists.
 */
export const datePeriodPresets: ReadonlyMap<string, DatePeriodPreset> = new Map(
  presets.map((preset) => [preset.id, preset]),
);

export const defaultPresetGroups: DatePeriodPresetId[][] = [
  ['today', 'yesterday', '7days', '30days', 'week', 'month'],
  ['14days', '28days', '90days', '180days'],
];
