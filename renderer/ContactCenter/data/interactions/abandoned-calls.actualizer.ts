import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { transaction } from '@core/store/transaction';
import type { CampaignMode } from '../campaigns/campaign.model';
import { CampaignsQuery } from '../campaigns/campaigns.query';
import { dialsAhead } from './last-request.model';
import { InteractionsStore } from './interactions.store';

/**
 * Marks missed calls as abandoned if their campaign calls clients before an agent is free. Until
 * the campaigns are loaded, these calls are shown as missed, because neither lists nor events wait
 * for the campaigns.
 */
@Service()
export class AbandonedCallsActualizer {
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly destroyRef = inject(DestroyRef);
  private isStarted = false;

  /** Also starts loading the campaigns when this method is called for the first time. */
  findCampaignMode(campaignId: string): CampaignMode | undefined {
    this.start();
    return this.campaignsQuery.getEntity(campaignId)?.mode;
  }

  private start(): void {
    if (this.isStarted) return;
    this.isStarted = true;
    this.campaignsQuery
      .selectAll({ filterBy: ({ mode }) => dialsAhead(mode) })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((campaigns) =>
        transaction(() => campaigns.forEach(({ id }) => this.markAsAbandoned(id))),
      );
  }

  private markAsAbandoned(campaignId: string): void {
    for (const call of this.interactionsStore.missedByCampaign.get(campaignId)) {
      // Keeps the call's old timestamp, so that an answer in flight can still overwrite the call.
      this.interactionsStore.writeAnswer(call.informationTime ?? 0, () =>
        this.interactionsStore.update(call.id, { lastCallState: 'Abandoned' }),
      );
    }
  }
}
