/*
 * Writes an agent's outcome and do-not-call choice for a call to the call state, and hands
 * confirmation to the campaign service. Only setting the outcome looks the call up first; the
 * other two methods pass their arguments straight on.
 */
import { inject, Service } from '@angular/core';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';
import { WebphoneCampaignService } from '../call-control/webphone-campaign.service';
import { isCampaignCall } from '../calls/call-rules.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneCallNotFoundError } from '../state/webphone-error.model';

/** Lets the agent choose and confirm the outcome of a campaign call. */
@Service()
export class WebphoneCampaignController {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallStateService = inject(WebphoneCallStateService);
  private readonly webphoneCampaignService = inject(WebphoneCampaignService);

  /**
   * Because the method is async, both failures reach the caller as a rejected promise, and the
   * state is updated only after both checks pass.
   */
  async setAgentDisposition(callid: string, dispositionId: string): Promise<void> {
    const tag = `[WebphoneCampaignController.UpdateCallDisposition]: Call ${callid}`;
    const call = this.webphoneCallQuery.getEntity(callid);
    // An unknown id gets its own error class, so callers can tell it from a call that exists but
    // doesn't belong to a campaign.
    if (!call) throw new WebphoneCallNotFoundError(`${tag} is not found`);
    if (!isCampaignCall(call)) throw new Error(`${tag} is not a campaign call`);
    this.webphoneCallStateService.updateCampaignAgentDisposition(callid, dispositionId);
  }

  updateDoNotCallData(callid: string, doNotCall: boolean): void {
    this.webphoneCallStateService.updateDoNotCall(callid, doNotCall);
  }

  confirmCall(callid: string): Promise<void> {
    return this.webphoneCampaignService.confirmCall(callid);
  }
}
