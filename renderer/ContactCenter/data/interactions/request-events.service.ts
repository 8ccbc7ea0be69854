import { inject, Service } from '@angular/core';
import type {
  InteractionDataEvent,
  InteractionEventKind,
} from '@core/realtime/interaction-event.model';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import type { IsoText } from '@core/utils/iso-text.model';
import { MS_IN_MINUTE } from '@core/utils/time-units.model';
import { filter } from 'rxjs';
import type { LastRequest } from './interaction.model';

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
  /** The keys are request guids, oldest first; the times are those of `performance.now()`. */
  private readonly endedAt = new Map<string, number>();
  /** When calls began, by the service's clock. Their last event tells when they ended. */
  private readonly startedAt = new Map<string, IsoText>();

  /**
   * Emits all events about calls and messages, except for live ones after the end of their call.
   */
  readonly events$ = inject(RealtimeEventsService)
    .subscribeForInteractionData()
    .pipe(filter((event) => this.isInTime(event)));

  hasEnded(requestGuid: string | undefined): boolean {
    return requestGuid !== undefined && this.endedAt.has(requestGuid);
  }

  /**
   * Whether the first of two last requests began after the second one. The time of a call in progress
   * is that of the request before it, and only the service's times can be compared.
   */
  isLater(request: LastRequest, other: LastRequest): boolean {
    if (request.requestGuid === other.requestGuid) return false;
    const [start, otherStart] = [this.getStart(request), this.getStart(other)];
    return !!start && !!otherStart && start > otherStart;
  }

  private getStart({ requestGuid = '', lastRequestTime, hasServiceTime }: LastRequest) {
    const start = this.startedAt.get(requestGuid);
    if (start) return Date.parse(start);
    return hasServiceTime ? lastRequestTime?.getTime() : undefined;
  }

  private isInTime({ requestGuid, interaction }: InteractionDataEvent): boolean {
    if (interaction?.evt === 'completed') this.rememberEnd(requestGuid);
    if (!liveKinds.includes(interaction?.evt)) return true;
    if (this.hasEnded(requestGuid)) return false;
    if (interaction?.timestamp) this.startedAt.set(requestGuid, interaction.timestamp);
    return true;
  }

  private rememberEnd(requestGuid: string): void {
    const now = performance.now();
    this.endedAt.delete(requestGuid);
    this.endedAt.set(requestGuid, now);
    for (const [guid, time] of this.endedAt) {
      if (now - time < REMEMBERED_FOR_MS) break;
      this.endedAt.delete(guid);
      this.startedAt.delete(guid);
    }
  }
}
