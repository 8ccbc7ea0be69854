import { inject, Service } from '@angular/core';
import type {
  InteractionDataEvent,
  InteractionEventKind,
} from '@core/realtime/interaction-event.model';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import type { IsoText } from '@core/utils/iso-text.model';
import { MS_IN_MINUTE } from '@core/utils/time-units.model';
import { filter, tap } from 'rxjs';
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
/** Events and answers are never delayed for longer than this. */
const REMEMBERED_FOR_MS = 30 * MS_IN_MINUTE;

/**
 * Provides the events about calls and messages, except for late events that would make an ended
 * call look like a call in progress.
 */
@Service()
export class RequestEventsService {
  /** When calls ended, by `performance.now()`. Keyed by request guid, oldest first. */
  private readonly endedAt = new Map<string, number>();
  /**
   * When calls began, by the backend's clock. A call's last event is ignored, because it contains
   * the end time.
   */
  private readonly startedAt = new Map<string, IsoText>();

  /**
   * Emits all events about calls and messages, except for late ones about calls that have ended.
   */
  readonly events$ = inject(RealtimeEventsService)
    .subscribeForInteractionData()
    .pipe(
      tap((event) => this.rememberTimes(event)),
      filter((event) => !this.isLate(event)),
    );

  hasEnded(requestGuid: string | undefined): boolean {
    return requestGuid !== undefined && this.endedAt.has(requestGuid);
  }

  /**
   * Whether `request` began after `other`. Returns false unless the backend has sent both times,
   * because this computer's clock may differ.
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

  private isLate({ requestGuid, interaction }: InteractionDataEvent): boolean {
    return liveKinds.includes(interaction?.evt) && this.hasEnded(requestGuid);
  }

  private rememberTimes(event: InteractionDataEvent): void {
    const { requestGuid, interaction } = event;
    if (interaction?.evt === 'completed') this.rememberEnd(requestGuid);
    const isLive = liveKinds.includes(interaction?.evt) && !this.isLate(event);
    if (isLive && interaction?.timestamp) this.startedAt.set(requestGuid, interaction.timestamp);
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
