import { Service } from '@angular/core';

/** What the softphone asks of the do-not-call lists. Until those provide an answer, it is refused. */
@Service({ factory: () => noLists })
export abstract class CampaignDoNotCall {
  /** Fails with the backend's error response. */
  abstract addNumberToTdnc(campaignId: string, number: string): Promise<void>;
}

const noLists: CampaignDoNotCall = {
  addNumberToTdnc: () => Promise.reject(new Error('There are no do-not-call lists')),
};
