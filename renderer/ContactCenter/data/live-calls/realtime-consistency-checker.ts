import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { delay, distinctUntilKeyChanged, filter, map, type Observable, pairwise } from 'rxjs';
import { compareLiveCalls } from './live-calls-difference.model';
import { RealtimeInteractionsQuery } from './realtime-interactions.query';
import { RealtimeInteractionsService } from './realtime-interactions.service';

type LiveCallsStateValue = ReturnType<RealtimeInteractionsQuery['getValue']>;
type UpdateTime = 'lastUpdateBySnapshot' | 'lastUpdateByRealtime';

const CHECKS_REQUIRED = 2;

/**
 * Detects missing events by looking for changes in the snapshots that no event has announced. The
 * dashboards then show an error until the next event arrives.
 */
@Service()
export class RealtimeConsistencyChecker {
  private readonly realtimeInteractionsQuery = inject(RealtimeInteractionsQuery);
  private readonly realtimeInteractionsService = inject(RealtimeInteractionsService);
  private readonly realtimeEventsService = inject(RealtimeEventsService);
  private readonly destroyRef = inject(DestroyRef);
  private isStarted = false;
  /** How many snapshots since the last event contained changes that no event has announced. */
  private errorScore = 0;

  /**
   * Starts looking for missing events. Every dashboard calls this method when the dashboard opens.
   */
  init(): void {
    if (this.isStarted) return;
    this.isStarted = true;
    this.selectUpdates('lastUpdateBySnapshot')
      .pipe(
        pairwise(),
        filter(([, current]) => !current.customError),
        map(([previous, current]) => {
          const difference = compareLiveCalls(previous, current);
          if (difference && !hasEventAfterSnapshot(previous, current)) this.errorScore += 1;
          return difference;
        }),
        // Leaves time for a delayed event, which could explain the difference.
        delay(1000),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((difference) => {
        if (this.errorScore < CHECKS_REQUIRED) return;
        this.realtimeInteractionsService.setRealtimeError();
        console.warn('[RealtimeConsistencyChecker]: no event told of', difference);
      });

    this.selectUpdates('lastUpdateByRealtime')
      .pipe(
        filter((state) => hasEventAfterSnapshot(state, state)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(({ customError }) => {
        this.errorScore = 0;
        if (customError) this.realtimeInteractionsService.unsetRealtimeError();
      });

    this.realtimeEventsService.connectionState$
      .pipe(
        filter(({ state }) => state === 'failed'),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => this.realtimeInteractionsService.setRealtimeError());
  }

  /** Emits the state after each snapshot or after each event, depending on `time`. */
  private selectUpdates(time: UpdateTime): Observable<LiveCallsStateValue> {
    return this.realtimeInteractionsQuery.select().pipe(
      filter((state) => !!state[time]),
      distinctUntilKeyChanged(time),
    );
  }
}

function hasEventAfterSnapshot(
  { lastUpdateBySnapshot }: LiveCallsStateValue,
  { lastUpdateByRealtime }: LiveCallsStateValue,
): boolean {
  return (
    !!lastUpdateBySnapshot && !!lastUpdateByRealtime && lastUpdateByRealtime > lastUpdateBySnapshot
  );
}
