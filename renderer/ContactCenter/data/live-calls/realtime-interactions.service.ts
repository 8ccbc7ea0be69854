/*
 * Decides when the live-call store loads a snapshot and which call it marks as active. Snapshots
 * are loaded at the start, after certain reload triggers, on request, and periodically while at
 * least one screen is watching. The results go into the store, where queries read them. `init()`
 * subscribes anew on each call, so it must run only once.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReloadTriggerService } from '@core/realtime/reload-trigger.service';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import {
  BehaviorSubject,
  distinctUntilChanged,
  EMPTY,
  exhaustMap,
  interval,
  map,
  pairwise,
  switchMap,
} from 'rxjs';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import { RealtimeInteractionsStore } from './realtime-interactions.store';
import { SoftphoneCalls, type Supervision } from './softphone-calls';

const PERIODIC_SYNC_INTERVAL_SEC = 20;

@Service()
export class RealtimeInteractionsService {
  private readonly realtimeInteractionsStore = inject(RealtimeInteractionsStore);
  private readonly reloadTriggerService = inject(ReloadTriggerService);
  private readonly realtimeEventsService = inject(RealtimeEventsService);
  private readonly softphoneCalls = inject(SoftphoneCalls);
  /**
   * `init()` may run outside an injection context, where `takeUntilDestroyed()` needs this passed
   * in. The constructor can do without it.
   */
  private readonly destroyRef = inject(DestroyRef);
  /** The number of open screens that need periodic snapshots. */
  private readonly watchers$ = new BehaviorSubject(0);

  constructor() {
    // Counts of 0, 1, 2, 1, 0 become false, true, false, so further screens share one timer
    // instead of restarting it. The first tick comes after 20 seconds, not at once. `exhaustMap`
    // skips a tick while the previous periodic load is still running.
    this.watchers$
      .pipe(
        map((count) => count > 0),
        distinctUntilChanged(),
        switchMap((isWatched) => (isWatched ? interval(PERIODIC_SYNC_INTERVAL_SEC * 1000) : EMPTY)),
        exhaustMap(() => this.syncQuietly()),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /** Called when the query is used for the first time. */
  init(): void {
    this.softphoneCalls.supervision$
      .pipe(pairwise(), takeUntilDestroyed(this.destroyRef))
      .subscribe(([previousSupervision, supervision]) =>
        this.updateActiveCall(previousSupervision, supervision),
      );
    void this.realtimeInteractionsStore.init();
    this.reloadTriggerService
      .on('break', 'rights')
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.syncQuietly());
  }

  /**
   * Sets the call that the supervisor is joining. Must be called before the softphone places the
   * supervision call.
   */
  activateCall(guid: string, command: SessionSupervisionMode): void {
    this.realtimeInteractionsStore.update({ active: guid, command });
  }

  deactivateCall(): void {
    this.realtimeInteractionsStore.update({ active: null, command: null });
  }

  setRealtimeError(): void {
    this.realtimeInteractionsStore.setRealtimeError();
  }

  unsetRealtimeError(): void {
    this.realtimeInteractionsStore.unsetRealtimeError();
  }

  initPeriodicSync(): void {
    this.watchers$.next(this.watchers$.value + 1);
  }

  exitPeriodicSync(): void {
    // Each call must follow its own `initPeriodicSync()`. An extra one would take the count to -1,
    // and the next screen would only bring it back to 0, which starts no timer.
    this.watchers$.next(this.watchers$.value - 1);
  }

  restartRealtime(): Promise<void> {
    return this.realtimeEventsService.restart();
  }

  async reloadSnapshot(): Promise<void> {
    await this.realtimeInteractionsStore.syncSnapshot();
  }

  private syncQuietly(): Promise<boolean> {
    return this.realtimeInteractionsStore.syncSnapshot({ skipLoadingIndication: true });
  }

  /**
   * Follows the softphone only for the call that is already active. If call A is active, a new
   * mode for A updates the command, and a change from A to null deactivates it. A change from B to
   * null is ignored, so the end of an earlier supervision can't clear a call that is just being
   * joined.
   */
  private updateActiveCall(
    previousSupervision: Supervision | null,
    supervision: Supervision | null,
  ): void {
    const activeGuid = this.realtimeInteractionsStore.getActiveId();
    if (activeGuid === null) return;
    if (supervision?.guid === activeGuid) this.activateCall(activeGuid, supervision.command);
    else if (previousSupervision?.guid === activeGuid) this.deactivateCall();
  }
}
