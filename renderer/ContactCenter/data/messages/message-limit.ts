import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { filterDefined } from '@core/utils/stream-operators.model';
import { concat, filter, map, merge, of, Subject, switchMap, timer } from 'rxjs';
import { readRetryAfter } from './message.model';
import { MessagesRealtimeController } from './messages-realtime.controller';

/**
 * If an account sends too many messages, the backend refuses further messages for some time. This
 * class provides the time when messages can be sent again.
 */
@Service()
export class MessageLimit {
  private readonly restrictionDates = new Subject<Date>();
  /** The time when messages can be sent again. Null if the backend accepts messages now. */
  readonly restrictionDate = toSignal(
    merge(
      this.restrictionDates,
      inject(MessagesRealtimeController)
        .selectTooManyRequests()
        .pipe(
          map(({ restriction }) => restriction),
          filterDefined(),
        ),
    ).pipe(
      filter((date) => date.getTime() > Date.now()),
      switchMap((date) => concat(of(date), timer(date).pipe(map(() => null)))),
    ),
    { initialValue: null },
  );

  /**
   * Call this when sending fails. If the backend has blocked further messages until a certain time,
   * updates `restrictionDate` and returns true.
   */
  applyLimitFromError(error: unknown): boolean {
    const isTooManyRequests = error instanceof HttpErrorResponse && error.status === 429;
    if (!isTooManyRequests) return false;
    const restrictionDate = readRetryAfter(error.headers.get('Retry-After'), Date.now());
    if (!restrictionDate) return false;
    this.restrictionDates.next(restrictionDate);
    return true;
  }
}
