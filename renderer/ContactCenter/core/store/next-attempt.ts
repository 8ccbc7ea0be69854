import { HttpErrorResponse } from '@angular/common/http';

const longestPauseInSec = 60;

const isRefused = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && [403, 404].includes(error.status);

/** Retries a failed load after increasing pauses. Gives up after three refusals (403 or 404) in a row. */
export class NextAttempt {
  private readonly start: () => void;
  private readonly _allowedAttempts = 3;
  private failures = 0;
  private refusals = 0;
  private timer?: ReturnType<typeof setTimeout>;

  constructor(start: () => void) {
    this.start = start;
  }

  schedule(error: unknown): void {
    this.cancel();
    this.failures += 1;
    this.refusals = isRefused(error) ? this.refusals + 1 : 0;
    if (this.refusals >= this._allowedAttempts) return;
    const pauseInSec = Math.min(2 ** (this.failures - 1), longestPauseInSec);
    this.timer = setTimeout(this.start, pauseInSec * 1000);
  }

  cancel(): void {
    clearTimeout(this.timer);
  }

  /** Call this after a success or when the user retries. The next pause is the shortest one again. */
  reset(): void {
    this.cancel();
    this.failures = 0;
    this.refusals = 0;
  }
}
