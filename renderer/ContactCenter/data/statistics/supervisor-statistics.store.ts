/*
 * Holds the two service level settings together with the statistics that the backend calculates
 * from them. The settings start from local storage and are written back on each change.
 * `syncFromBackend` reads them from the store when it is called, so a changed setting affects the
 * statistics only from the next call on.
 */
import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import { BaseStore } from '@core/store/base-store';
import type { LoadOptions } from '@core/store/run-load';
import { SupervisorStatisticsApiService } from './supervisor-statistics-api.service';
import {
  SERVICE_LEVEL_PERIOD_KEY,
  SERVICE_LEVEL_THRESHOLD_KEY,
  type SupervisorStatisticsState,
  toStorage,
} from './supervisor-statistics.model';

@Service()
export class SupervisorStatisticsStore extends BaseStore<SupervisorStatisticsState> {
  private readonly supervisorStatisticsApiService = inject(SupervisorStatisticsApiService);
  private readonly localStorage: Storage;
  private requestCount = 0;

  constructor() {
    const { localStorage } = inject(WINDOW);
    // Text that doesn't start with a number is parsed as NaN. `||` replaces both NaN and 0 with
    // the default, so a stored "0" gives a period of 15, not 0.
    const readNumber = (key: string) => Number.parseInt(localStorage.getItem(key) ?? '', 10);
    super(
      {
        serviceLevelPeriod: readNumber(SERVICE_LEVEL_PERIOD_KEY) || 15,
        serviceLevelThreshold: readNumber(SERVICE_LEVEL_THRESHOLD_KEY) || 20,
      },
      { name: 'supervisor-statistics' },
    );
    // `this` can't be used before `super` returns, so the constructor works with the local
    // constant until here.
    this.localStorage = localStorage;
  }

  /**
   * Ignores responses to older requests, because the user may have changed the settings since. If
   * the request fails, the store stays in the loading state until a retry succeeds.
   */
  async syncFromBackend({ skipLoadingIndication }: LoadOptions = {}): Promise<boolean> {
    this.requestCount += 1;
    const requestNumber = this.requestCount;
    if (!skipLoadingIndication) this.setLoading(true);
    const { serviceLevelThreshold, serviceLevelPeriod } = this.getValue();
    const answer = await this.supervisorStatisticsApiService.loadStatistics(
      serviceLevelThreshold,
      serviceLevelPeriod,
    );
    // If a second call starts while request 1 is pending, `requestCount` is 2 when answer 1
    // arrives. Answer 1 is dropped, and loading continues until answer 2.
    const isLatestRequest = requestNumber === this.requestCount;
    if (isLatestRequest) this.update({ ...toStorage(answer), loading: false });
    return true;
  }

  updateThresholdInSeconds(serviceLevelThreshold: number): void {
    this.update({ serviceLevelThreshold });
    this.localStorage.setItem(SERVICE_LEVEL_THRESHOLD_KEY, String(serviceLevelThreshold));
  }

  updateThresholdPeriod(serviceLevelPeriod: number): void {
    this.update({ serviceLevelPeriod });
    this.localStorage.setItem(SERVICE_LEVEL_PERIOD_KEY, String(serviceLevelPeriod));
  }
}
