import { HttpErrorResponse } from '@angular/common/http';
import { NextAttempt } from '@core/store/next-attempt';
import { defer, EMPTY, finalize, type MonoTypeOperatorFunction, retry, Subject } from 'rxjs';

/** Status 0 means that no response arrived at all. */
const isConnectionLost = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && error.status === 0;

/**
 * If the connection is lost, retries the request until the connection is back, and reports only the
 * first failure. Any other error is reported and completes the stream.
 */
export const repeatWithoutConnection = <Value>(
  reportFailure: (error: unknown) => void,
): MonoTypeOperatorFunction<Value> => {
  return (request$) =>
    defer(() => {
      const isDue$ = new Subject<void>();
      const nextAttempt = new NextAttempt(() => isDue$.next());
      return request$.pipe(
        retry({
          delay: (error, attempts) => {
            const isLost = isConnectionLost(error);
            if (!isLost || attempts === 1) reportFailure(error);
            if (!isLost) return EMPTY;
            nextAttempt.schedule(error);
            return isDue$;
          },
        }),
        finalize(() => nextAttempt.cancel()),
      );
    });
};
