import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { filterDefined } from '@core/utils/stream-operators.model';
import { concat, filter, map, merge, of, Subject, switchMap, timer } from 'rxjs';
import { readRetryAfter } from './message.model';
import { MessagesRealtimeController } from './messages-realtime.controller';

/** If an account sends too many messages, the backend refuses all its messages for some time. */
@Service()
export class MessageLimit {
  private readonly refusals = new Subject<Date>();
  /** When the limit ends. Null if messages can be sent. */
  readonly restrictionDate = toSignal(
    merge(
      this.refusals,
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

  /** Starts the limit if the error says when it ends. Returns whether the limit was started. */
  startAfter(error: unknown): boolean {
    if (!(error instanceof HttpErrorResponse) || error.status !== 429) return false;
    const date = readRetryAfter(error.headers.get('Retry-After'), Date.now());
    if (date) this.refusals.next(date);
    return date !== null;
  }
}
