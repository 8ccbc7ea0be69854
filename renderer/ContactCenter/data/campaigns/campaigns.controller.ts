import { inject, Service } from '@angular/core';
import { CampaignsApi, type CampaignSession } from './campaigns-api.service';

/** What the softphone asks about campaign calls. */
@Service()
export class CampaignsController {
  private readonly campaignsApi = inject(CampaignsApi);

  getSession(campaignId: string, sessionId: string): Promise<CampaignSession> {
    return this.campaignsApi.getSession(campaignId, sessionId);
  }
}
