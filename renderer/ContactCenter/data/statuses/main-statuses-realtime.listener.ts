/*
 * Keeps the catalog in the store up to date with realtime events. Each event replaces the whole
 * catalog, after the descriptions have been added from the store. Event times are passed along, so
 * that the store can ignore an event older than its content.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { Subscription } from 'rxjs';
import { MainStatusesStore } from './main-statuses.store';
import { CATALOG_EVENTS } from './status-events';
import { decodeCatalogEvent, decodeEach } from './status-records.model';

@Service()
export class MainStatusesRealtimeListener {
  private readonly catalogEvents = inject(CATALOG_EVENTS);
  private readonly mainStatusesStore = inject(MainStatusesStore);
  private readonly destroyRef = inject(DestroyRef);
  private subscription?: Subscription;

  /**
   * Can be called repeatedly, for example on each load of the catalog. `??=` keeps the first
   * subscription, so events aren't handled twice.
   */
  listen(): void {
    this.subscription ??= this.catalogEvents
      .subscribeForMainStatuses()
      .pipe(
        decodeEach('[MainStatusesRealtimeListener.listen]:', decodeCatalogEvent),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(({ statuses, updated }) => {
        // Events don't contain descriptions, so the stored ones are kept.
        const describedStatuses = statuses.map((status) => ({
          ...status,
          description: this.mainStatusesStore.getEntity(status.id)?.description,
        }));
        this.mainStatusesStore.setStatuses(describedStatuses, updated);
      });
  }
}
