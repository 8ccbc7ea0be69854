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
  private readonly destroyRef = inject(DestroyRef);
  /** The number of open screens that need periodic snapshots. */
  private readonly watchers$ = new BehaviorSubject(0);

  constructor() {
    this.watchers$
      .pipe(
        map((count) => count > 0),
        distinctUntilChanged(),
        switchMap((isWatched) => (isWatched ? interval(PERIODIC_SYNC_INTERVAL_SEC * 1000) : EMPTY)),
        exhaustMap(() => this.realtimeInteractionsStore.syncSnapshot(false)),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /** Called when the query is used for the first time. */
  init(): void {
    const untilDestroyed = <Value>() => takeUntilDestroyed<Value>(this.destroyRef);
    this.softphoneCalls.supervision$
      .pipe(pairwise(), untilDestroyed())
      .subscribe(([previous, current]) => this.updateActiveCall(previous, current));
    void this.realtimeInteractionsStore.init();
    this.reloadTriggerService
      .on('break', 'rights')
      .pipe(untilDestroyed())
      .subscribe(() => void this.realtimeInteractionsStore.syncSnapshot(false));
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
    this.watchers$.next(this.watchers$.value - 1);
  }

  restartRealtime(): Promise<void> {
    return this.realtimeEventsService.restart();
  }

  async reloadSnapshot(): Promise<void> {
    await this.realtimeInteractionsStore.syncSnapshot();
  }

  private updateActiveCall(previous: Supervision | null, current: Supervision | null): void {
    const activeId = this.realtimeInteractionsStore.getActiveId();
    if (activeId === null) return;
    if (activeId === current?.guid) this.activateCall(current.guid, current.command);
    else if (activeId === previous?.guid) this.deactivateCall();
  }
}
