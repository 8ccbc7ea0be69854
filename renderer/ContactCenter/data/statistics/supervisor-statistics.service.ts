import { inject, Service } from '@angular/core';
import { SupervisorStatisticsStore } from './supervisor-statistics.store';

/** Saves on this computer what the service level depends on. The figures are then fetched again. */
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
