/*
 * Exposes the stored record lists to readers and gives the base query the store's `load` as its
 * way to fetch them.
 */
import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { whenLoaded } from '@core/store/when-loaded';
import type { RecordList } from './record-list.model';
import { type RecordListsState, RecordListsStore } from './record-lists.store';

@Service()
export class RecordListsQuery extends BaseQueryEntity<RecordList, RecordListsState> {
  readonly withLoading = {
    selectRecordLists: () => whenLoaded(this, this.selectAll()),
  };

  constructor() {
    // Kept in a local constant because `this` can't be used before `super` returns.
    const store = inject(RecordListsStore);
    super(store, (options) => store.load(options));
  }
}
