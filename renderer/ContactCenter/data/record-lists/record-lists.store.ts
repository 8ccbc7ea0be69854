/*
 * Holds the record lists as entities, with their campaign usage beside them as extra state. `load`
 * fetches both through the api and writes them in one step.
 */
import { inject, Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { type LoadOptions, loadAgainIfStoreChanged, runLoad } from '@core/store/run-load';
import type { RecordList, RecordListUsage } from './record-list.model';
import { RecordListsApiService } from './record-lists-api.service';

export type RecordListsState = { usage: RecordListUsage };

@Service()
export class RecordListsStore extends BaseEntityStore<RecordList, RecordListsState> {
  private readonly recordListsApiService = inject(RecordListsApiService);

  constructor() {
    super({ usage: {} }, { name: 'record-lists', idKey: 'id' });
  }

  load(options?: LoadOptions): Promise<boolean> {
    // `Promise.all` rejects if either request fails, so new lists are never stored without a usage
    // answer, nor usage without lists.
    return runLoad(
      this,
      () =>
        Promise.all([
          loadAgainIfStoreChanged(this, () => this.recordListsApiService.getAll()),
          this.recordListsApiService.getUsage(),
        ]),
      ([lists, usage]) => {
        this.set(lists);
        this.update({ usage });
      },
      options,
    );
  }
}
