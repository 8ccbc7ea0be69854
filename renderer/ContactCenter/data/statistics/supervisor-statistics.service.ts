import { inject, Service } from '@angular/core';
import { SupervisorStatisticsStore } from './supervisor-statistics.store';

/**
 * Saves the service level settings on this computer. `SupervisorStatisticsQuery` then reloads the
 * statistics.
 */
@Service()
export class SupervisorStatisticsService {
  private readonly supervisorStatisticsStore = inject(SupervisorStatisticsStore);

  saveThresholdInSeconds(seconds: number): void {
    this.supervisorStatisticsStore.updateThresholdInSeconds(seconds);
  }

  saveStatisticsPeriod(minutes: number): void {
    this.supervisorStatisticsStore.updateThresholdPeriod(minutes);
  }
}
