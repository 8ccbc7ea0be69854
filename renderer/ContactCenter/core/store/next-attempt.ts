import { HttpErrorResponse } from '@angular/common/http';

const longestPauseInSec = 60;

const isLasting = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && [403, 404].includes(error.status);

/** Repeats a load that has failed, after growing pauses. Three refusals in a row end that. */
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
    this.refusals = isLasting(error) ? this.refusals + 1 : 0;
    if (this.refusals >= this._allowedAttempts) return;
    const pauseInSec = Math.min(2 ** (this.failures - 1), longestPauseInSec);
    this.timer = setTimeout(this.start, pauseInSec * 1000);
  }

  cancel(): void {
    clearTimeout(this.timer);
  }

  /** Also forgets the failures, after a success or when the user tries again. */
  reset(): void {
    this.cancel();
    this.failures = 0;
    this.refusals = 0;
  }
}
