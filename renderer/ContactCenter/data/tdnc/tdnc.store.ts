/*
 * Loads the `TdncList` records through the API service and hands them to a store that identifies
 * each record by its `id`. `load` resolves to a boolean, and `runLoad` receives the caller's
 * options.
 */
import { inject, Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { type LoadOptions, loadAgainIfStoreChanged, runLoad } from '@core/store/run-load';
import type { TdncList } from './tdnc-list.model';
import { TdncApiService } from './tdnc-api.service';

@Service()
export class TdncStore extends BaseEntityStore<TdncList> {
  private readonly tdncApiService = inject(TdncApiService);

  constructor() {
    super({}, { name: 'tdnc-lists', idKey: 'id' });
  }

  load(options?: LoadOptions): Promise<boolean> {
    return runLoad(
      this,
      () => loadAgainIfStoreChanged(this, () => this.tdncApiService.getAll()),
      (lists) => this.set(lists),
      options,
    );
  }
}
