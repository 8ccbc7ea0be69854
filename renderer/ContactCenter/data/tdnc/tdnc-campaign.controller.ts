import { inject, Service } from '@angular/core';
import { TdncApiService } from './tdnc-api.service';

/** Lets agents on a campaign call exclude a number. */
@Service()
export class TdncCampaignController {
  private readonly tdncApiService = inject(TdncApiService);

  /**
   * Keeps the campaign from calling the number again. Throws `TdncErrorStatus.Limit` if its list is
   * full.
   */
  addNumberToTdnc(campaignId: string, number: string): Promise<void> {
    return this.tdncApiService.addNumberToTdnc(campaignId, number);
  }
}
