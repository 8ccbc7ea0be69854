/*
 * Exposes the three filter selections as separate streams, so a consumer can follow one of them
 * alone. The base class receives the store's init as a callback, which restores the saved
 * selections.
 */
import { inject, Service } from '@angular/core';
import { BaseQuery } from '@core/store/base-query';
import {
  type RealtimeCallsUiState,
  RealtimeCallsUiStateStore,
} from './realtime-calls-ui-state.store';

@Service({ autoProvided: false })
export class RealtimeCallsUiStateQuery extends BaseQuery<RealtimeCallsUiState> {
  readonly selectedCampaigns$ = this.select('SelectedCampaigns');
  readonly selectedEmployees$ = this.select('SelectedEmployees');
  readonly selectedWorkgroups$ = this.select('SelectedWorkgroups');

  constructor() {
    const store = inject(RealtimeCallsUiStateStore);
    super(store, () => store.init());
  }
}
