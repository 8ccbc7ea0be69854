import { inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { RealtimeInteractionsQuery } from '@data/live-calls/realtime-interactions.query';
import { interval } from 'rxjs';

/** The durations on the dashboard update twice a second, so that they never skip a second. */
const PERIOD_MS = 500;

/** The clock for the durations on the dashboard, so that they all change at the same time. */
@Service({ autoProvided: false })
export class SupervisorClock {
  private readonly realtimeInteractionsQuery = inject(RealtimeInteractionsQuery);
  private readonly _now = signal(Date.now());
  /** The current time in ms, according to this computer's clock. */
  readonly now = this._now.asReadonly();

  constructor() {
    interval(PERIOD_MS)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this._now.set(Date.now()));
  }

  /**
   * Returns the number of whole seconds since `start`, a time on the server's clock. This is
   * correct even if this computer's clock is wrong.
   */
  getSecondsSince(start: string): number {
    return this.realtimeInteractionsQuery.getSecondsSince(start, this.now());
  }
}
