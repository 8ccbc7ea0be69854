import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { runLoad } from '@core/store/run-load';
import { transaction } from '@core/store/transaction';
import { partition } from '@core/utils/array-utils.model';
import { Subject } from 'rxjs';
import type {
  InteractionDataEvent,
  SessionSupervisionMode,
} from '@core/realtime/interaction-event.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { RequestEventsService } from '../interactions/request-events.service';
import { isCompletedCall, type LiveCallsSnapshot, measureSkew } from './live-call.model';
import { RealtimeSnapshotApiService } from './realtime-snapshot-api.service';

export type LiveCallsState = {
  /** How the supervisor takes part in the active call. */
  command: SessionSupervisionMode | null;
  /** This computer's clock minus the server's. */
  deltaInSeconds: number;
  /** Both times are from this computer's clock. */
  lastUpdateBySnapshot: IsoText | null;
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

  syncSnapshot(showLoading = true): Promise<boolean> {
    return runLoad(
      this,
      () => this.realtimeSnapshotApiService.loadSnapshot(),
      (snapshot) => this.saveData(snapshot),
      { skipLoadingIndication: !showLoading },
    );
  }

  setRealtimeError(): void {
    this.update({ customError: { errorType: 'realtime_failed' } });
  }

  unsetRealtimeError(): void {
    this.update({ customError: null });
  }

  private saveData(snapshot: LiveCallsSnapshot): void {
    const { callRequests, requestedAt } = snapshot;
    const [completed, live] = partition(callRequests, isCompletedCall);
    if (completed.length) {
      console.log(
        'RealtimeInteractionsStore.saveData :: some snapshot calls are skipped since they are completed',
        completed.map(({ requestGuid }) => requestGuid),
      );
    }
    // Events since the request are newer than the snapshot.
    const isNewer = (guid: string) => (this.lastEventTimes.get(guid) ?? 0) > requestedAt;
    const callsInSnapshot = new Map(live.map((call) => [call.requestGuid, call]));
    // Known calls keep their position, because the user may be about to click one of them.
    const knownCalls = this.getAll().flatMap((call) =>
      isNewer(call.requestGuid) ? call : (callsInSnapshot.get(call.requestGuid) ?? []),
    );
    const newCalls = live.filter(
      ({ requestGuid }) =>
        !this.getEntity(requestGuid) && !this.requestEventsService.hasEnded(requestGuid),
    );
    for (const guid of this.lastEventTimes.keys())
      if (!isNewer(guid)) this.lastEventTimes.delete(guid);
    this.set([...knownCalls, ...newCalls]);
    this.update(({ deltaInSeconds, lastUpdateBySnapshot }) => ({
      deltaInSeconds: measureSkew(snapshot, lastUpdateBySnapshot ? deltaInSeconds : null),
      lastUpdateBySnapshot: new Date().toISOString(),
    }));
  }

  private applyEvent(event: InteractionDataEvent): void {
    const { requestGuid, interaction, crmResolvedContacts } = event;
    if (!interaction) return;
    if (interaction.evt === 'completed') this._completeCall$.next(event);
    transaction(() => {
      // Message events arrive here too, but always count as completed and are never stored.
      if (isCompletedCall(event) || this.requestEventsService.hasEnded(requestGuid)) {
        this.lastEventTimes.delete(requestGuid);
        this.remove(requestGuid);
      } else {
        this.lastEventTimes.set(requestGuid, performance.now());
        if (interaction.evt === 'crmResolved') this.upsert(requestGuid, { crmResolvedContacts });
        else {
          // If the event has no waiting time, the client is no longer waiting.
          const clientWaitingStartTime = event.clientWaitingStartTime ?? '';
          this.upsert(requestGuid, { ...event, clientWaitingStartTime });
        }
      }
      this.update({ lastUpdateByRealtime: new Date().toISOString() });
    });
  }
}
