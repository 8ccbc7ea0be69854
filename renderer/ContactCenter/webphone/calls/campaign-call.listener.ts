import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { CampaignNotesService } from '@data/campaigns/campaign-notes.service';
import { CampaignsController } from '@data/campaigns/campaigns.controller';
import { pairwiseWithStart } from '@core/utils/stream-operators.model';
import type { Observable } from 'rxjs';
import type { WebphoneCall } from './webphone-call.model';

type Calls = readonly WebphoneCall[];

/** Shows what a campaign knows of a client for as long as they are on the phone. */
@Service()
export class CampaignCallListener {
  private readonly campaignsController = inject(CampaignsController);
  private readonly campaignNotesService = inject(CampaignNotesService);
  private readonly destroyRef = inject(DestroyRef);

  init(calls$: Observable<Calls>): void {
    const none: Calls = [];
    calls$
      .pipe(pairwiseWithStart(none), takeUntilDestroyed(this.destroyRef))
      .subscribe(([before, now]) => {
        const known = new Set(before.map(toSessionId));
        for (const call of now) if (!known.has(toSessionId(call))) void this.saveNotes(call);
        const remaining = new Set(now.map(({ callid }) => callid));
        const left = before.filter(({ callid }) => !remaining.has(callid));
        const phones = left.flatMap(({ parties }) => parties.map(({ number }) => number));
        if (left.length > 0) this.campaignNotesService.resetNotes(phones);
      });
  }

  private async saveNotes({ campaign, startedParty, startDate, callid }: WebphoneCall) {
    if (!campaign || !startedParty) return;
    try {
      const session = await this.campaignsController.getSession(campaign.id, campaign.sessionId);
      if (!session?.notes) return;
      this.campaignNotesService.saveNotes(
        startedParty.number,
        session.notes,
        startDate.toISOString(),
      );
    } catch (error) {
      console.error('[CampaignCallListener.saveNotes]:', callid, error);
    }
  }
}

/** Undefined also until it is known who the client is. */
const toSessionId = ({ campaign, startedParty }: WebphoneCall): string | undefined =>
  startedParty ? campaign?.sessionId : undefined;
