import { HttpErrorResponse } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { SharedTasks } from '@core/utils/task-queues.model';
import { TdncCampaignController } from '@data/tdnc/tdnc-campaign.controller';
import { TdncErrorStatus, tdncLimitReachedMessage } from '@data/tdnc/tdnc-list.model';
import { WebphoneCampaignCallUtils } from '../calls/call-rules.model';
import type { WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneCallMethodsService } from './webphone-call-methods.service';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';

/** Ends the wrap-up of campaign calls. */
@Service()
export class WebphoneCampaignService {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallStateService = inject(WebphoneCallStateService);
  private readonly webphoneCallMethodsService = inject(WebphoneCallMethodsService);
  private readonly tdncCampaignController = inject(TdncCampaignController);
  private readonly toast = inject(ToastNotificationsService);
  private readonly confirmations = new SharedTasks<string>();

  /** Removes the call even if one of the two requests fails. */
  confirmCall(callid: string): Promise<void> {
    return this.confirmations.run(callid, () => this.close(callid));
  }

  /** Sends what the agent has chosen for campaign calls, for a page that is being closed. */
  sendChoices(): void {
    const isUnconfirmed = ({ callid }: WebphoneCall) => !this.confirmations.isRunning(callid);
    for (const call of this.webphoneCallQuery.getAll({ filterBy: isUnconfirmed })) {
      void this.addToDoNotCallList(call); // goes first, because it can't fail here
      const isWrapUp = WebphoneCampaignCallUtils.isCampaignCallWrapUp(call);
      if (isWrapUp && call.campaign?.dispositionId) {
        this.webphoneCallMethodsService.sendDispositionAtOnce(call.callid);
      }
    }
  }

  private async close(callid: string): Promise<void> {
    const call = this.webphoneCallQuery.getEntity(callid);
    const tag = `[WebphoneCampaignService.ConfirmCall]: Call ${callid}`;
    if (!call) throw new Error(`${tag} not found`);
    if (!call.campaign) throw new Error(`${tag} is not a campaign call`);
    // The timer would confirm the call a second time.
    this.webphoneCallStateService.updateCampaignConfirmTimeout(callid, null);
    await Promise.all([
      this.addToDoNotCallList(call),
      this.webphoneCallMethodsService
        .sendDisposition(callid)
        .catch((error: unknown) =>
          console.error('[WebphoneCampaignService.ConfirmCall] #2:', error),
        ),
    ]);
    this.webphoneCallMethodsService.disconnect(callid);
  }

  private async addToDoNotCallList({ campaign, startedParty }: WebphoneCall): Promise<void> {
    if (!campaign?.doNotCall || !startedParty) return;
    const { number } = startedParty;
    try {
      await this.tdncCampaignController.addNumberToTdnc(campaign.id, number);
    } catch (error) {
      console.error('[WebphoneCampaignService.ConfirmCall] #1:', error);
      const isListFull =
        error instanceof HttpErrorResponse && error.status === TdncErrorStatus.Limit;
      if (isListFull) this.toast.openWarning(tdncLimitReachedMessage(number));
      else this.toast.openDefaultError();
    }
  }
}
