import { inject, Service } from '@angular/core';
import { SupervisorStatisticsStore } from './supervisor-statistics.store';

/** Saves the settings of the service level on this computer. This makes the query reload the figures. */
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
