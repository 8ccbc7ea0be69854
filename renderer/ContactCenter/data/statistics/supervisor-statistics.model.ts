export const SERVICE_LEVEL_PERIOD_KEY = 'sw_statistics_service_level_period';
export const SERVICE_LEVEL_THRESHOLD_KEY = 'sw_statistics_service_level_threshold';

/** How well the tenant's clients are answered. Absent until loaded. */
export type StatisticsFigures = {
  /** In percent: the calls of the period that were answered within the threshold. */
  serviceLevel?: number;
  /** In seconds. */
  averageWaitingTime?: number;
  /** Counts the calls of the last hour. */
  missedCalls?: number;
};

export type SupervisorStatisticsState = StatisticsFigures & {
  /** In minutes. */
  serviceLevelPeriod: number;
  /** In seconds. */
  serviceLevelThreshold: number;
};

/** "NaN" is sent for a figure of no calls. */
type Figure = number | 'NaN';
export type StatisticsAnswer = {
  Statistics: { ServiceLevel: Figure; AverageWaitingTime: Figure; MisedCallsOnHour: Figure };
};

const toNumber = (figure: Figure): number => (figure === 'NaN' ? 0 : figure);

export const toStorage = ({ Statistics }: StatisticsAnswer): Required<StatisticsFigures> => ({
  serviceLevel: toNumber(Statistics.ServiceLevel),
  averageWaitingTime: toNumber(Statistics.AverageWaitingTime),
  missedCalls: toNumber(Statistics.MisedCallsOnHour),
});
