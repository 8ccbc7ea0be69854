import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { BaseQuery } from '@core/store/base-query';
import { readOnChange } from '@core/store/read-on-change';
import { skipFirst } from '@core/utils/stream-operators.model';
import {
  debounceTime,
  distinct,
  exhaustMap,
  map,
  merge,
  type Observable,
  share,
  startWith,
  take,
  timer,
} from 'rxjs';
import { RealtimeInteractionsStore } from '../live-calls/realtime-interactions.store';
import type { SupervisorStatisticsState } from './supervisor-statistics.model';
import { SupervisorStatisticsStore } from './supervisor-statistics.store';

/**
 * How long to wait after a completed call before reloading the statistics, in ms. Each further
 * completed call restarts the wait.
 */
const STATISTICS_UPDATE_DEBOUNCE = 10_000;
/** The statistics are reloaded after this time at the latest, in ms, even if calls keep ending. */
const MAX_UPDATE_DELAY = 60_000;

/** Reloads the statistics after completed calls, and when the settings change. */
@Service()
export class SupervisorStatisticsQuery extends BaseQuery<SupervisorStatisticsState> {
  private readonly store: SupervisorStatisticsStore;

  constructor() {
    const store = inject(SupervisorStatisticsStore);
    super(store, (options) => store.syncFromBackend(options));
    this.store = store;
    this.reloadAfter('break');
    this.reloadAfterCompletedCalls(inject(RealtimeInteractionsStore).completeCall$);
    this.listenSettingsEvents();
  }

  private reloadAfterCompletedCalls(completeCall$: Observable<{ requestGuid: string }>): void {
    const completedGuid$ = completeCall$.pipe(
      map(({ requestGuid }) => requestGuid),
      distinct(),
      share(),
    );
    const waitForPause = (firstGuid: string) => {
      const pause$ = completedGuid$.pipe(
        startWith(firstGuid),
        debounceTime(STATISTICS_UPDATE_DEBOUNCE),
      );
      const maxDelay$ = timer(MAX_UPDATE_DELAY);
      return merge(pause$, maxDelay$).pipe(take(1));
    };
    completedGuid$
      .pipe(exhaustMap(waitForPause), takeUntilDestroyed())
      .subscribe(() => void this.reload({ skipLoadingIndication: true }));
  }

  private listenSettingsEvents(): void {
    const getSettingsAsText = () => {
      const { serviceLevelThreshold, serviceLevelPeriod } = this.store.getValue();
      return `${serviceLevelThreshold} ${serviceLevelPeriod}`;
    };
    const changedSettings$ = readOnChange(this.store.changes$, getSettingsAsText).pipe(skipFirst());
    changedSettings$.pipe(takeUntilDestroyed()).subscribe(() => void this.reload());
  }
}
