import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { transaction } from '@core/store/transaction';
import type { CampaignMode } from '../campaigns/campaign.model';
import { CampaignsQuery } from '../campaigns/campaigns.query';
import { dialsBeforeAgentIsFree } from './last-request.model';
import { InteractionsStore } from './interactions.store';

/**
 * Marks missed calls as abandoned if their campaign calls clients before an agent is free. The
 * calls are shown first and marked later, because loading the campaigns takes a moment.
 */
@Service()
export class AbandonedCallsActualizer {
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly destroyRef = inject(DestroyRef);
  private isWatchingCampaigns = false;

  /** Starts loading the campaigns when first used. Returns undefined until they are loaded. */
  findCampaignMode(campaignId: string): CampaignMode | undefined {
    this.watchCampaigns();
    return this.campaignsQuery.getEntity(campaignId)?.mode;
  }

  private watchCampaigns(): void {
    if (this.isWatchingCampaigns) return;
    this.isWatchingCampaigns = true;
    this.campaignsQuery
      .selectAll({ filterBy: ({ mode }) => dialsBeforeAgentIsFree(mode) })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((campaigns) =>
        transaction(() => {
          for (const { id } of campaigns) this.markMissedCallsAsAbandoned(id);
        }),
      );
  }

  private markMissedCallsAsAbandoned(campaignId: string): void {
    for (const call of this.interactionsStore.missedByCampaign.get(campaignId)) {
      // Keeps the old time of the call's data. Otherwise the call would seem newer than a response
      // in flight, and the store would ignore the response.
      const callDataTime = call.informationTime ?? 0;
      this.interactionsStore.writeAsOf(callDataTime, () =>
        this.interactionsStore.update(call.id, { lastCallState: 'Abandoned' }),
      );
    }
  }
}
