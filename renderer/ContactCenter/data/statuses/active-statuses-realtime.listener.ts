import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { RealtimeEventsService } from '@core/realtime/realtime-events.service';
import { transaction } from '@core/store/transaction';
import { ActiveStatusesStore } from './active-statuses.store';
import { decodeActiveStatusesEvent, decodeEach } from './status-records.model';

@Service()
export class ActiveStatusesRealtimeListener {
  private readonly realtimeEventsService = inject(RealtimeEventsService);
  private readonly activeStatusesStore = inject(ActiveStatusesStore);
  private readonly destroyRef = inject(DestroyRef);

  /** The statuses count as loaded with the first event, since there is no request for them. */
  init(): boolean {
    this.realtimeEventsService
      .subscribeForActiveStatuses()
      .pipe(
        decodeEach('[ActiveStatusesRealtimeListener.init]:', decodeActiveStatusesEvent),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((statuses) =>
        transaction(() => {
          this.activeStatusesStore.upsertMany(statuses);
          this.activeStatusesStore.setLoading(false);
        }),
      );
    return true;
  }
}
