/*
 * Gives read access to the status catalog and supplies the function that loads it. Loading
 * combines a request for the whole catalog with realtime events for later changes. Selections
 * leave out deleted statuses unless the caller asks for them.
 */
import { inject, Service } from '@angular/core';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import { whenLoaded } from '@core/store/when-loaded';
import type { Observable } from 'rxjs';
import { isDeletedStatus, isSelectable, type MainStatus } from './main-status.model';
import { MainStatusesRealtimeListener } from './main-statuses-realtime.listener';
import { type MainStatusesState, MainStatusesStore } from './main-statuses.store';

type StatusesOptions = {
  withDeleted?: boolean;
  filterBy?: (status: MainStatus) => boolean;
  /** Whether to wait until the catalog has loaded. */
  withLoading?: boolean;
};

@Service()
export class MainStatusesQuery extends BaseQueryEntity<MainStatus, MainStatusesState> {
  constructor() {
    const mainStatusesStore = inject(MainStatusesStore);
    const mainStatusesRealtimeListener = inject(MainStatusesRealtimeListener);
    super(mainStatusesStore, (options) => {
      // Listens before sending the request, so that a change made while the request is running
      // isn't missed. The store compares the times of both and keeps the newer catalog.
      mainStatusesRealtimeListener.listen();
      return mainStatusesStore.init(options);
    });
    this.reloadAfter('start', 'break');
  }

  selectStatuses({
    withDeleted = false,
    filterBy = () => true,
    withLoading = false,
  }: StatusesOptions = {}): Observable<readonly MainStatus[]> {
    // Must call `super.selectAll`, because the override in this class throws. `filterBy` is called
    // for a deleted status only if `withDeleted` is true.
    const statuses$ = super.selectAll({
      filterBy: (status) => (withDeleted || !isDeletedStatus(status)) && filterBy(status),
    });
    return withLoading ? this.withLoading(statuses$) : statuses$;
  }

  /** Emits the statuses that users may choose at any time. */
  selectSelectable(options?: StatusesOptions): Observable<readonly MainStatus[]> {
    // `filterBy` comes after the spread, so a filter in `options` has no effect here. The other
    // options still apply.
    return this.selectStatuses({ ...options, filterBy: isSelectable });
  }

  selectLastUpdate(): Observable<string | undefined> {
    return this.select('lastUpdate');
  }

  /** Not supported, because the result would include deleted statuses. */
  override selectAll(): never {
    throw new Error('Use selectStatuses instead of selectAll');
  }

  withLoading<Value>(selection$: Observable<Value>): Observable<Value> {
    return whenLoaded(this, selection$);
  }
}
