import { inject, Service } from '@angular/core';
import type {
  InteractionDataEvent,
  InteractionEventKind,
} from '@core/realtime/interaction-event.model';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { MS_IN_MINUTE } from '@core/utils/time-units.model';
import { filter } from 'rxjs';

/** The kinds of events about calls in progress. */
const liveKinds: readonly (InteractionEventKind | undefined)[] = [
  'initial',
  'dialing',
  'connected',
  'hold',
  'unhold',
  'transfer',
];
/** Longer than any event or answer can be delayed. */
const REMEMBERED_FOR_MS = 30 * MS_IN_MINUTE;

/** Filters the realtime events: nothing live follows the end of a call. */
@Service()
export class RequestEventsService {
  /** By request guid, oldest first, in the time of `performance.now()`. */
  private readonly endedAt = new Map<string, number>();

  /**
   * Emits all events about calls and messages, except for live ones after the end of their call.
   */
  readonly events$ = inject(RealtimeEventsService)
    .subscribeForInteractionData()
    .pipe(filter((event) => this.isInTime(event)));

  hasEnded(requestGuid: string | undefined): boolean {
    return requestGuid !== undefined && this.endedAt.has(requestGuid);
  }

  private isInTime({ requestGuid, interaction }: InteractionDataEvent): boolean {
    if (interaction?.evt === 'completed') this.rememberEnd(requestGuid);
    return !liveKinds.includes(interaction?.evt) || !this.hasEnded(requestGuid);
  }

  private rememberEnd(requestGuid: string): void {
    const now = performance.now();
    this.endedAt.delete(requestGuid);
    this.endedAt.set(requestGuid, now);
    for (const [guid, time] of this.endedAt) {
      if (now - time < REMEMBERED_FOR_MS) break;
      this.endedAt.delete(guid);
    }
  }
}
