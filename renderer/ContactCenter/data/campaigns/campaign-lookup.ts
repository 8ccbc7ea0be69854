import { Service } from '@angular/core';
import { type Observable, of } from 'rxjs';
import type { Campaign } from './campaign.model';

/** What the interactions ask of the campaigns. Until those provide an answer, none is known. */
@Service({ factory: () => noCampaigns })
export abstract class CampaignLookup {
  /** With `preventReload` the backend is not asked for a campaign that is not held. */
  abstract selectEntity(
    id: string,
    options: { preventReload: boolean },
  ): Observable<Campaign | undefined>;
}

const noCampaigns: CampaignLookup = { selectEntity: () => of(undefined) };
