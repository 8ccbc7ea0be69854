import { inject, Service } from '@angular/core';
import { TdncApiService } from './tdnc-api.service';

/** Lets agents add a phone number to the campaign's do-not-call list during a call. */
@Service()
export class TdncCampaignController {
  private readonly tdncApiService = inject(TdncApiService);

  /** Throws an error with the status `TdncErrorStatus.Limit` if the do-not-call list is full. */
  addNumberToTdnc(campaignId: string, number: string): Promise<void> {
    return this.tdncApiService.addNumberToTdnc(campaignId, number);
  }
}
