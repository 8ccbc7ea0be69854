import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import type { InteractionDataEvent } from '@core/realtime/interaction-event.model';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { filter, map, type Observable } from 'rxjs';
import { isSentByUser } from '../communications/communication-event.model';
import type { TooManyRequestsNotice } from './message.model';

@Service()
export class MessagesRealtimeController {
  private readonly realtimeEventsService = inject(RealtimeEventsService);
  private readonly configStateQuery = inject(ConfigStateQuery);

  /** Emits an event for each message that the user sends from any window or device. */
  selectUserMessages(): Observable<InteractionDataEvent> {
    return this.realtimeEventsService.subscribeForInteractionData().pipe(
      filter(({ interaction }) => {
        const currentUserGuid = this.configStateQuery.getValue().profile?.userGuid;
        return !!interaction && isSentByUser(interaction, currentUserGuid);
      }),
    );
  }

  /** Emits when the backend refuses messages because too many were sent in a short time. */
  selectTooManyRequests(): Observable<TooManyRequestsNotice> {
    return this.realtimeEventsService.subscribeForInteractionData().pipe(
      filter(({ interaction }) => interaction?.evt === 'tooManySmsMmsRequests'),
      map(({ rateLimiting }) => ({
        restriction: rateLimiting ? new Date(rateLimiting.retryAfter) : null,
      })),
    );
  }
}
