import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { type LoadOptions, runLoad } from '@core/store/run-load';
import { transaction } from '@core/store/transaction';
import { keyBy, partition } from '@core/utils/array-utils.model';
import { isDefined } from '@core/utils/value-utils.model';
import { Subject } from 'rxjs';
import type {
  InteractionDataEvent,
  SessionSupervisionMode,
} from '@core/realtime/interaction-event.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { RequestEventsService } from '../interactions/request-events.service';
import { estimateClockOffset, isCompletedCall, type LiveCallsSnapshot } from './live-call.model';
import { RealtimeSnapshotApiService } from './realtime-snapshot-api.service';

export type LiveCallsState = {
  /** How the supervisor takes part in the active call. */
  command: SessionSupervisionMode | null;
  /** This computer's clock minus the server's. */
  deltaInSeconds: number;
  /** When the last snapshot arrived, by this computer's clock. */
  lastUpdateBySnapshot: IsoText | null;
  /** When the last event arrived, by this computer's clock. */
  lastUpdateByRealtime: IsoText | null;
  /** Set when events have stopped arriving. */
  customError: { errorType: 'realtime_failed' } | null;
};

/** The tenant's calls in progress. The active call is the one that the supervisor has joined. */
@Service()
export class RealtimeInteractionsStore extends BaseEntityStore<
  InteractionDataEvent,
  LiveCallsState
> {
  private readonly realtimeSnapshotApiService = inject(RealtimeSnapshotApiService);
  private readonly requestEventsService = inject(RequestEventsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly _completeCall$ = new Subject<InteractionDataEvent>();
  /** Emits ended calls, before they are removed from the store. */
  readonly completeCall$ = this._completeCall$.asObservable();
  /** The time of the last event about each call, as returned by `performance.now()`. */
  private readonly lastEventTimes = new Map<string, number>();

  constructor() {
    super(
      {
        command: null,
        deltaInSeconds: 0,
        lastUpdateBySnapshot: null,
        lastUpdateByRealtime: null,
        customError: null,
      },
      { name: 'realtime-interactions', idKey: 'requestGuid' },
    );
  }

  init(): Promise<boolean> {
    this.requestEventsService.events$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((event) => this.applyEvent(event));
    return this.syncSnapshot();
  }

  syncSnapshot(options?: LoadOptions): Promise<boolean> {
    return runLoad(
      this,
      () => this.realtimeSnapshotApiService.loadSnapshot(),
      (snapshot) => this.applySnapshot(snapshot),
      options,
    );
  }

  setRealtimeError(): void {
    this.update({ customError: { errorType: 'realtime_failed' } });
  }

  unsetRealtimeError(): void {
    this.update({ customError: null });
  }

  private applySnapshot(snapshot: LiveCallsSnapshot): void {
    const { callRequests, requestedAt } = snapshot;
    const [completedCalls, liveCalls] = partition(callRequests, isCompletedCall);
    if (completedCalls.length) {
      console.log(
        'RealtimeInteractionsStore.applySnapshot :: some snapshot calls are skipped since they are completed',
        completedCalls.map(({ requestGuid }) => requestGuid),
      );
    }
    const mergedCalls = this.mergeWithStoredCalls(liveCalls, requestedAt);
    for (const [guid, eventTime] of this.lastEventTimes) {
      if (eventTime <= requestedAt) this.lastEventTimes.delete(guid);
    }
    this.set(mergedCalls);
    this.update(({ deltaInSeconds, lastUpdateBySnapshot }) => {
      const isFirstSnapshot = lastUpdateBySnapshot === null;
      const previousOffset = isFirstSnapshot ? null : deltaInSeconds;
      return {
        deltaInSeconds: estimateClockOffset(snapshot, previousOffset),
        lastUpdateBySnapshot: new Date().toISOString(),
      };
    });
  }

  private mergeWithStoredCalls(
    snapshotCalls: readonly InteractionDataEvent[],
    requestedAt: number,
  ): InteractionDataEvent[] {
    const snapshotCallsByGuid = keyBy(snapshotCalls, ({ requestGuid }) => requestGuid);
    const hasNewerEvent = (guid: string) => (this.lastEventTimes.get(guid) ?? 0) > requestedAt;
    // Stored calls keep their position, because the user may be about to click one of them.
    const storedCalls = this.getAll()
      .map((call) =>
        hasNewerEvent(call.requestGuid) ? call : snapshotCallsByGuid.get(call.requestGuid),
      )
      .filter(isDefined);
    const newCalls = snapshotCalls.filter(
      ({ requestGuid }) =>
        !this.getEntity(requestGuid) && !this.requestEventsService.hasEnded(requestGuid),
    );
    return [...storedCalls, ...newCalls];
  }

  private applyEvent(event: InteractionDataEvent): void {
    const { requestGuid, interaction } = event;
    if (!interaction) return;
    const isCompletionEvent = interaction.evt === 'completed';
    if (isCompletionEvent) this._completeCall$.next(event);
    transaction(() => {
      // `isCompletedCall` is also true for all events about messages, so messages are never stored.
      const hasEnded = isCompletedCall(event) || this.requestEventsService.hasEnded(requestGuid);
      if (hasEnded) {
        this.lastEventTimes.delete(requestGuid);
        this.remove(requestGuid);
      } else {
        this.lastEventTimes.set(requestGuid, performance.now());
        this.upsert(requestGuid, getCallChanges(event));
      }
      this.update({ lastUpdateByRealtime: new Date().toISOString() });
    });
  }
}

function getCallChanges(event: InteractionDataEvent): Partial<InteractionDataEvent> {
  const { interaction, crmResolvedContacts, clientWaitingStartTime } = event;
  if (interaction?.evt === 'crmResolved') return { crmResolvedContacts };
  // If the event has no waiting time, the client is no longer waiting.
  return { ...event, clientWaitingStartTime: clientWaitingStartTime ?? '' };
}
