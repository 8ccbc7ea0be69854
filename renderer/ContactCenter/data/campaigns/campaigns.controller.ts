import { inject, Service } from '@angular/core';
import { CampaignsApiService, type CampaignSession } from './campaigns-api.service';

/** Gives the softphone access to the client's record during a campaign call. */
@Service()
export class CampaignsController {
  private readonly campaignsApiService = inject(CampaignsApiService);

  getSession(campaignId: string, sessionId: string): Promise<CampaignSession> {
    return this.campaignsApiService.getSession(campaignId, sessionId);
  }
}
