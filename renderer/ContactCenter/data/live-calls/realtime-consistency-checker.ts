/*
 * Judges from the live-call state whether events still arrive, and writes the verdict back into
 * that state as `customError`. Snapshots and events each stamp their own time there. One
 * subscription compares successive snapshots and raises `errorScore` when they differ without an
 * event in between, a second clears the score and the error on a newer event, and a third sets the
 * error at once when the connection fails. Scoring pauses while the error is set.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import type { IsoText } from '@core/utils/iso-text.model';
import { delay, distinctUntilKeyChanged, filter, map, type Observable, pairwise, tap } from 'rxjs';
import { compareLiveCalls } from './live-calls-difference.model';
import { RealtimeInteractionsQuery } from './realtime-interactions.query';
import { RealtimeInteractionsService } from './realtime-interactions.service';

type LiveCallsStateValue = ReturnType<RealtimeInteractionsQuery['getValue']>;

const CHECKS_REQUIRED = 2;
const MAX_EVENT_DELAY_MS = 1000;

/**
 * Compares snapshots of the calls to detect missing events. If calls have changed without an event,
 * the dashboards show an error until the next event arrives.
 */
@Service()
export class RealtimeConsistencyChecker {
  private readonly realtimeInteractionsQuery = inject(RealtimeInteractionsQuery);
  private readonly realtimeInteractionsService = inject(RealtimeInteractionsService);
  private readonly realtimeEventsService = inject(RealtimeEventsService);
  private readonly destroyRef = inject(DestroyRef);
  private isStarted = false;
  /**
   * The number of snapshots with changes that no event has reported. The next event resets it to 0.
   */
  private errorScore = 0;

  /** Called each time a dashboard opens. Only the first call has an effect. */
  init(): void {
    // A second set of subscriptions would add 2 to `errorScore` for one unexplained snapshot and
    // so reach `CHECKS_REQUIRED` too early.
    if (this.isStarted) return;
    this.isStarted = true;
    this.detectMissingEvents();
    this.clearErrorAfterEvents();
    this.detectFailedConnection();
  }

  private detectMissingEvents(): void {
    this.selectStateAfterChange('lastUpdateBySnapshot')
      .pipe(
        pairwise(),
        filter(([, currentState]) => !currentState.customError),
        map(([previousState, currentState]) => ({
          difference: compareLiveCalls(previousState, currentState),
          hasEventArrived: isEventNewer(
            currentState.lastUpdateByRealtime,
            previousState.lastUpdateBySnapshot,
          ),
        })),
        tap(({ difference, hasEventArrived }) => {
          // An event about any call counts as an explanation, because only the times are compared.
          // A snapshot without changes leaves the score as it is, so the two unexplained ones
          // needn't follow each other directly.
          const isUnexplained = difference !== null && !hasEventArrived;
          if (isUnexplained) this.errorScore += 1;
        }),
        // Gives late events time to arrive and reset `errorScore`.
        delay(MAX_EVENT_DELAY_MS),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(({ difference }) => {
        // Reads the score as it is after the delay. If an event arrives 400 ms after the second
        // unexplained snapshot, the score is 0 again here and no error is set.
        const areEventsMissing = this.errorScore >= CHECKS_REQUIRED;
        if (!areEventsMissing) return;
        this.realtimeInteractionsService.setRealtimeError();
        console.warn('[RealtimeConsistencyChecker]: no event told of', difference);
      });
  }

  private clearErrorAfterEvents(): void {
    this.selectStateAfterChange('lastUpdateByRealtime')
      .pipe(
        filter(({ lastUpdateByRealtime, lastUpdateBySnapshot }) =>
          isEventNewer(lastUpdateByRealtime, lastUpdateBySnapshot),
        ),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(({ customError }) => {
        this.errorScore = 0;
        if (customError) this.realtimeInteractionsService.unsetRealtimeError();
      });
  }

  private detectFailedConnection(): void {
    this.realtimeEventsService.connectionState$
      .pipe(
        filter(({ state }) => state === 'failed'),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => this.realtimeInteractionsService.setRealtimeError());
  }

  /**
   * Emits the whole state, but only when the chosen time changes. Setting or clearing
   * `customError` changes the same state and must not count as a new snapshot or event.
   */
  private selectStateAfterChange(
    timeKey: 'lastUpdateBySnapshot' | 'lastUpdateByRealtime',
  ): Observable<LiveCallsStateValue> {
    return this.realtimeInteractionsQuery.select().pipe(
      filter((state) => state[timeKey] !== null),
      distinctUntilKeyChanged(timeKey),
    );
  }
}

/**
 * Compares the times as text, which works because the store writes both with `toISOString()`. If
 * either is null, the result is false, so changes before the first event count as unexplained.
 */
const isEventNewer = (eventTime: IsoText | null, snapshotTime: IsoText | null): boolean =>
  eventTime !== null && snapshotTime !== null && eventTime > snapshotTime;
