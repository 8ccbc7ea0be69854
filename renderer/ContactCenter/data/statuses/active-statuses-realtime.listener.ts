/*
 * Passes decoded realtime events with active statuses to the store. Nothing is received until
 * `init` is called, and the subscription then lasts until the injector is destroyed.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { transaction } from '@core/store/transaction';
import { ActiveStatusesStore } from './active-statuses.store';
import { ACTIVE_STATUSES_EVENTS } from './status-events';
import { decodeActiveStatusesEvent, decodeEach } from './status-records.model';

@Service()
export class ActiveStatusesRealtimeListener {
  private readonly activeStatusesEvents = inject(ACTIVE_STATUSES_EVENTS);
  private readonly activeStatusesStore = inject(ActiveStatusesStore);
  private readonly destroyRef = inject(DestroyRef);

  /** The active statuses can't be requested, so they count as loaded after the first event. */
  init(): boolean {
    this.activeStatusesEvents
      .subscribeForActiveStatuses()
      .pipe(
        decodeEach('[ActiveStatusesRealtimeListener.init]:', decodeActiveStatusesEvent),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((statuses) =>
        transaction(() => {
          // The transaction groups both changes, so that the end of loading belongs together with
          // the statuses that caused it.
          this.activeStatusesStore.upsertMany(statuses);
          this.activeStatusesStore.setLoading(false);
        }),
      );
    // Returned as soon as the subscription exists, so true doesn't mean that statuses have
    // arrived.
    return true;
  }
}
