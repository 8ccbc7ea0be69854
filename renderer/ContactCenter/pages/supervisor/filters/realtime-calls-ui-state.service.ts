/*
 * Writes the filter selections to the store, which also saves them to storage. It also watches the
 * selected and the running campaigns, and drops the ids of those that have stopped, so a stale id
 * doesn't stay in storage.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { combineLatest } from 'rxjs';
import type { GuidSelection } from './agents-filter.model';
import { RealtimeCallsUiStateQuery } from './realtime-calls-ui-state.query';
import { RealtimeCallsUiStateStore } from './realtime-calls-ui-state.store';

@Service({ autoProvided: false })
export class RealtimeCallsUiStateService {
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly realtimeCallsUiStateQuery = inject(RealtimeCallsUiStateQuery);
  private readonly realtimeCallsUiStateStore = inject(RealtimeCallsUiStateStore);

  constructor() {
    // Has to be called during construction, because takeUntilDestroyed without an argument needs
    // an injection context.
    this.initRunningCampaignsSync();
  }

  setActiveCampaigns(ids: readonly string[]): void {
    this.realtimeCallsUiStateStore.save('SelectedCampaigns', ids);
  }

  setActiveEmployees({ guids }: GuidSelection): void {
    // Builds a new object with the guids alone, so other fields of the argument don't get into
    // storage.
    this.realtimeCallsUiStateStore.save('SelectedEmployees', { guids });
  }

  setActiveWorkgroups({ guids }: GuidSelection): void {
    this.realtimeCallsUiStateStore.save('SelectedWorkgroups', { guids });
  }

  /**
   * Removes stopped campaigns from the stored selection, but only after the campaigns have loaded.
   * Until then, no campaign seems to be running.
   */
  private initRunningCampaignsSync(): void {
    combineLatest([
      this.realtimeCallsUiStateQuery.selectedCampaigns$,
      this.campaignsQuery.withLoading(this.campaignsQuery.runningCampaigns$),
    ])
      .pipe(takeUntilDestroyed())
      .subscribe(([selectedIds, runningCampaigns]) => {
        const runningIds = new Set(runningCampaigns.map(({ id }) => id));
        const remainingIds = selectedIds.filter((id) => runningIds.has(id));
        // Writes only if an id was removed. The write changes the selection observed here, so
        // without this check each run could trigger the next.
        if (remainingIds.length < selectedIds.length) this.setActiveCampaigns(remainingIds);
      });
  }
}
