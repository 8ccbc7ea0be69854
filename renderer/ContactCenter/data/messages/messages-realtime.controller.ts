import { inject, Service } from '@angular/core';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { filter, map, type Observable } from 'rxjs';
import type { TooManyRequestsNotice } from './message.model';

@Service()
export class MessagesRealtimeController {
  private readonly realtimeEventsService = inject(RealtimeEventsService);

  /** Emits when the backend refuses messages because they are sent too fast. */
  selectTooManyRequests(): Observable<TooManyRequestsNotice> {
    return this.realtimeEventsService.subscribeForInteractionData().pipe(
      filter(({ interaction }) => interaction?.evt === 'tooManySmsMmsRequests'),
      map(({ rateLimiting }) => ({
        restriction: rateLimiting ? new Date(rateLimiting.retryAfter) : null,
      })),
    );
  }
}
