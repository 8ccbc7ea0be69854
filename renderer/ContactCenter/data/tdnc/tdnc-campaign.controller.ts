import { inject, Service } from '@angular/core';
import { TdncApiService } from './tdnc-api.service';

/** For agents on a campaign call. */
@Service()
export class TdncCampaignController {
  private readonly tdncApiService = inject(TdncApiService);

  /** The campaign will not call the number again. Fails with `TdncErrorStatus.Limit` when its list is full. */
  addNumberToTdnc(campaignId: string, number: string): Promise<void> {
    return this.tdncApiService.addNumberToTdnc(campaignId, number);
  }
}
