import { inject, Service } from '@angular/core';
import { CampaignsApiService, type CampaignSession } from './campaigns-api.service';

/** Lets the softphone load the client's name, phone numbers and notes during a campaign call. */
@Service()
export class CampaignsController {
  private readonly campaignsApiService = inject(CampaignsApiService);

  getSession(campaignId: string, sessionId: string): Promise<CampaignSession> {
    return this.campaignsApiService.getSession(campaignId, sessionId);
  }
}
