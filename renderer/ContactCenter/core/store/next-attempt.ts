import { HttpErrorResponse } from '@angular/common/http';

const longestPauseInSec = 60;

const isRefused = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && [403, 404].includes(error.status);

/**
 * Retries a failed load with increasing delays. Stops after three 403 or 404 responses in a row.
 */
export class NextAttempt {
  private readonly startLoad: () => void;
  private readonly _allowedAttempts = 3;
  private failureCount = 0;
  private refusalCount = 0;
  private timer?: ReturnType<typeof setTimeout>;

  constructor(startLoad: () => void) {
    this.startLoad = startLoad;
  }

  schedule(error: unknown): void {
    this.cancel();
    this.failureCount += 1;
    this.refusalCount = isRefused(error) ? this.refusalCount + 1 : 0;
    if (this.refusalCount >= this._allowedAttempts) return;
    const pauseInSec = Math.min(2 ** (this.failureCount - 1), longestPauseInSec);
    this.timer = setTimeout(this.startLoad, pauseInSec * 1000);
  }

  cancel(): void {
    clearTimeout(this.timer);
  }

  /** Call this after a successful load or when the user retries. Resets the delay. */
  reset(): void {
    this.cancel();
    this.failureCount = 0;
    this.refusalCount = 0;
  }
}
