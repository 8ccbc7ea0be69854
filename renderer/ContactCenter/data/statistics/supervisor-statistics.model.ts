export const SERVICE_LEVEL_PERIOD_KEY = 'sw_statistics_service_level_period';
export const SERVICE_LEVEL_THRESHOLD_KEY = 'sw_statistics_service_level_threshold';

/** How quickly the tenant answers its calls. The fields are missing until they are loaded. */
export type StatisticsFigures = {
  /** The percentage of calls in the period that were answered within the threshold. */
  serviceLevel?: number;
  /** In seconds. */
  averageWaitingTime?: number;
  /** The number of missed calls in the last hour. */
  missedCalls?: number;
};

export type SupervisorStatisticsState = StatisticsFigures & {
  /** In minutes. */
  serviceLevelPeriod: number;
  /** In seconds. */
  serviceLevelThreshold: number;
};

/** The backend sends "NaN" if there were no calls. */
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
