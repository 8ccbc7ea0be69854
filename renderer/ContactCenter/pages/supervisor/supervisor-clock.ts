import { inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { RealtimeInteractionsQuery } from '@data/live-calls/realtime-interactions.query';
import { interval } from 'rxjs';

/** Short enough that no second is left out. */
const PERIOD_MS = 500;

/** The one clock behind all running times of the page. */
@Service({ autoProvided: false })
export class SupervisorClock {
  private readonly realtimeInteractionsQuery = inject(RealtimeInteractionsQuery);
  private readonly _now = signal(Date.now());
  /** In ms, by this computer's clock. */
  readonly now = this._now.asReadonly();

  constructor() {
    interval(PERIOD_MS)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this._now.set(Date.now()));
  }

  /** Returns whole seconds. The start was set by the clock of the server. */
  getSecondsSince(start: string): number {
    return this.realtimeInteractionsQuery.getSecondsSince(start, this.now());
  }
}
