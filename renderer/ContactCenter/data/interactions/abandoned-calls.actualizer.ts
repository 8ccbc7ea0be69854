import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { transaction } from '@core/store/transaction';
import type { CampaignMode } from '../campaigns/campaign.model';
import { CampaignsQuery } from '../campaigns/campaigns.query';
import { dialsAhead } from './last-request.model';
import { InteractionsStore } from './interactions.store';

/**
 * Corrects missed calls to abandoned ones as soon as their campaigns are loaded, since neither
 * lists nor events wait for the campaigns.
 */
@Service()
export class AbandonedCallsActualizer {
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly interactionsStore = inject(InteractionsStore);
  private readonly destroyRef = inject(DestroyRef);
  private isStarted = false;

  /** The first call starts the load of the campaigns. */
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
      .subscribe((campaigns) => transaction(() => campaigns.forEach(({ id }) => this.correct(id))));
  }

  private correct(campaignId: string): void {
    for (const { id, toldAt = 0 } of this.interactionsStore.missedByCampaign.get(campaignId)) {
      // The call itself has not changed, so it keeps its time and gives way to newer answers.
      this.interactionsStore.writeAnswer(toldAt, () =>
        this.interactionsStore.update(id, { lastCallState: 'Abandoned' }),
      );
    }
  }
}
