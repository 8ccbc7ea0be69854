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

/** The kinds of events that are only sent while a call is in progress. */
const liveEventKinds: readonly (InteractionEventKind | undefined)[] = [
  'initial',
  'dialing',
  'connected',
  'hold',
  'unhold',
  'transfer',
];
/** Ended calls are remembered for this long, because events about them may arrive late. */
const REMEMBERED_FOR_MS = 30 * MS_IN_MINUTE;

/**
 * Provides the realtime events about calls and messages. Drops late events about ended calls.
 * Otherwise these calls would seem to be still in progress.
 */
@Service()
export class RequestEventsService {
  /** When each call ended (`performance.now()`), by request guid. The oldest time comes first. */
  private readonly callEndTimes = new Map<string, number>();
  /**
   * The backend's start time of each call, by request guid. Only events during the call are used,
   * because the last event may contain the end time instead.
   */
  private readonly callStartTimes = new Map<string, IsoText>();

  /** Emits the events about calls and messages, except late events about ended calls. */
  readonly events$ = inject(RealtimeEventsService)
    .subscribeForInteractionData()
    .pipe(
      tap((event) => this.rememberCallTimes(event)),
      filter((event) => !this.isAfterCallEnd(event)),
    );

  hasEnded(requestGuid: string | undefined): boolean {
    return requestGuid !== undefined && this.callEndTimes.has(requestGuid);
  }

  /**
   * Whether `request` began after `other`. Only compares times from the backend, because this
   * computer's clock may be wrong. Returns false if a time from the backend is missing.
   */
  isLaterRequest(request: LastRequest, other: LastRequest): boolean {
    if (request.requestGuid === other.requestGuid) return false;
    const startTime = this.getStartTime(request);
    const otherStartTime = this.getStartTime(other);
    return !!startTime && !!otherStartTime && startTime > otherStartTime;
  }

  private getStartTime({ requestGuid = '', lastRequestTime, hasServiceTime }: LastRequest) {
    const callStart = this.callStartTimes.get(requestGuid);
    if (callStart) return Date.parse(callStart);
    return hasServiceTime ? lastRequestTime?.getTime() : undefined;
  }

  private isAfterCallEnd({ requestGuid, interaction }: InteractionDataEvent): boolean {
    return liveEventKinds.includes(interaction?.evt) && this.hasEnded(requestGuid);
  }

  private rememberCallTimes(event: InteractionDataEvent): void {
    const { requestGuid, interaction } = event;
    if (interaction?.evt === 'completed') {
      setAtEnd(this.callEndTimes, requestGuid, performance.now());
      this.forgetOldCalls();
    }
    const isCallInProgress =
      liveEventKinds.includes(interaction?.evt) && !this.hasEnded(requestGuid);
    if (isCallInProgress && interaction?.timestamp) {
      this.callStartTimes.set(requestGuid, interaction.timestamp);
    }
  }

  private forgetOldCalls(): void {
    const oldestRememberedTime = performance.now() - REMEMBERED_FOR_MS;
    for (const [requestGuid, endTime] of this.callEndTimes) {
      if (endTime > oldestRememberedTime) return; // All following calls ended later
      this.callEndTimes.delete(requestGuid);
      this.callStartTimes.delete(requestGuid);
    }
  }
}

/** Like `map.set`, but also moves an existing key to the end. */
function setAtEnd<Key, Value>(map: Map<Key, Value>, key: Key, value: Value): void {
  map.delete(key);
  map.set(key, value);
}
