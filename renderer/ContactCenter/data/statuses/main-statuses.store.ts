import { inject, Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { type LoadOptions, runLoad } from '@core/store/run-load';
import { transaction } from '@core/store/transaction';
import type { MainStatus } from './main-status.model';
import { MainStatusesApiService } from './main-statuses-api.service';

/** `lastUpdate` is the time when the catalog was last changed. */
export type MainStatusesState = { lastUpdate?: string };

/** The tenant's catalog of statuses, including deleted ones. */
@Service()
export class MainStatusesStore extends BaseEntityStore<MainStatus, MainStatusesState> {
  private readonly mainStatusesApiService = inject(MainStatusesApiService);

  constructor() {
    super({}, { name: 'main-statuses', idKey: 'id' });
  }

  init(options?: LoadOptions): Promise<boolean> {
    return runLoad(
      this,
      () => this.mainStatusesApiService.getAll(),
      ({ statuses, updated }) => this.setStatuses(statuses, updated),
      options,
    );
  }

  /**
   * Replaces the catalog, unless the store contains a newer one. Responses and events can arrive in
   * the wrong order.
   */
  setStatuses(statuses: readonly MainStatus[], updated = new Date().toISOString()): void {
    const { lastUpdate } = this.getValue();
    if (lastUpdate && Date.parse(lastUpdate) > Date.parse(updated)) return;
    transaction(() => {
      this.update({ lastUpdate: updated });
      this.setIfChanged(statuses);
    });
  }
}
