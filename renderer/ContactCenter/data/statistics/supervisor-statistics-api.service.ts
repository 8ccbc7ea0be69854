/*
 * Fetches all the supervisor figures with a single GET request. Callers inject the abstract class,
 * so a fake can take the place of the HTTP implementation.
 */
import { Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import type { StatisticsAnswer } from './supervisor-statistics.model';

export abstract class SupervisorStatisticsApiService {
  /** `threshold` is in seconds, `period` in minutes. */
  abstract loadStatistics(threshold: number, period: number): Promise<StatisticsAnswer>;
}

const path = ['statisticsApiBaseUrl', 'api', 'supervisor', 'statistics'] as const;
/**
 * The same names are the fields of `Statistics` in the answer, including the spelling of
 * `MisedCallsOnHour`.
 */
const types = ['MisedCallsOnHour', 'AverageWaitingTime', 'ServiceLevel'];

/**
 * Without automatic provision, this class has to be registered for the abstract one.
 */
@Service({ autoProvided: false })
export class HttpSupervisorStatisticsApiService
  extends RestApiService
  implements SupervisorStatisticsApiService
{
  protected readonly serviceLogName = 'SupervisorStatisticsApiService';

  loadStatistics(threshold: number, period: number): Promise<StatisticsAnswer> {
    const params = {
      types,
      serviceLevelThreshold: threshold,
      serviceLevelPeriodInMin: period,
    };
    return this.send('loadStatistics', 'GET', [...path], { params });
  }
}
