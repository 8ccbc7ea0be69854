import { HttpErrorResponse } from '@angular/common/http';
import { NextAttempt } from '@core/store/next-attempt';
import { defer, EMPTY, finalize, type MonoTypeOperatorFunction, retry, Subject } from 'rxjs';

/** No answer came at all. */
const isConnectionLost = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && error.status === 0;

/**
 * Sends the request again and again while there is no connection, and ends the stream after any other
 * failure. `tell` gets each failure except those that only repeat the first one.
 */
export const repeatWithoutConnection = <Value>(
  tell: (error: unknown) => void,
): MonoTypeOperatorFunction<Value> => {
  return (request$) =>
    defer(() => {
      const isDue$ = new Subject<void>();
      const nextAttempt = new NextAttempt(() => isDue$.next());
      return request$.pipe(
        retry({
          delay: (error, attempts) => {
            const isLost = isConnectionLost(error);
            if (!isLost || attempts === 1) tell(error);
            if (!isLost) return EMPTY;
            nextAttempt.schedule(error);
            return isDue$;
          },
        }),
        finalize(() => nextAttempt.cancel()),
      );
    });
};
