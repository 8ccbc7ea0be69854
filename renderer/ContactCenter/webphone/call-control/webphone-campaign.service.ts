import { inject, Service } from '@angular/core';
import { toLoggedError } from '@core/http/logged-error.model';
import { ANSWER_WAIT_MS, isRefusal } from '@core/http/lost-answer.model';
import { WindowUnloadController } from '@core/platform/window-unload.controller';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { SharedTasks } from '@core/utils/task-queues.model';
import { MS_IN_SECOND } from '@core/utils/time-units.model';
import { getWrapUpTimeSecs } from '@data/campaigns/campaign-rules.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { TdncCampaignController } from '@data/tdnc/tdnc-campaign.controller';
import {
  TdncErrorStatus,
  tdncLimitReachedMessage,
  tdncNotAddedMessage,
} from '@data/tdnc/tdnc-list.model';
import { defer, firstValueFrom, retry, throwError, timeout, timer } from 'rxjs';
import { isCallIdle, isWrapUpRequired } from '../calls/call-rules.model';
import type { WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneCallMethodsService } from './webphone-call-methods.service';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';

/** A client of that campaign does not want to be called again. */
type DoNotCallWish = { campaignId: string; number: string };

const RETRY_MS = 10 * MS_IN_SECOND;

/** A timeout and too many requests pass by themselves. */
const isFinal = (error: unknown): boolean => isRefusal(error) && ![408, 429].includes(error.status);

/** Starts and ends the wrap-up of campaign calls. */
@Service()
export class WebphoneCampaignService {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallStateService = inject(WebphoneCallStateService);
  private readonly webphoneCallMethodsService = inject(WebphoneCallMethodsService);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly tdncCampaignController = inject(TdncCampaignController);
  private readonly toast = inject(ToastNotificationsService);
  private readonly windowUnloadController = inject(WindowUnloadController);
  private readonly confirmations = new SharedTasks<string>();
  /** The service has not confirmed them yet. */
  private readonly openWishes = new Set<DoNotCallWish>();

  /** Keeps the call until the agent confirms it or the wrap-up time is over. */
  async startWrapUp({ callid, campaign }: WebphoneCall): Promise<void> {
    if (!campaign) return;
    this.webphoneCallStateService.updateCampaignStatus(callid, 'wrapup');
    const selection$ = this.campaignsQuery.selectEntity(campaign.id, { preventReload: false });
    const record = await firstValueFrom(selection$);
    if (!record) {
      throw new Error(`[OnCallIdle]: Campaign for call ${callid}, is not found: ${campaign.id}`);
    }
    const seconds = getWrapUpTimeSecs(record);
    if (!this.webphoneCallQuery.hasEntity(callid)) return; // the agent has confirmed the call meanwhile
    const confirm = () =>
      this.confirmCall(callid).catch((error: unknown) =>
        console.error(`[ConfirmCall]: Can't confirm the call ${callid}`, error),
      );
    this.webphoneCallStateService.updateCampaignConfirmTimeout(
      callid,
      setTimeout(confirm, seconds * 1000),
    );
  }

  /** Removes the call as soon as its outcome is sent. What could not be saved is sent again. */
  confirmCall(callid: string): Promise<void> {
    return this.confirmations.run(callid, () => this.close(callid));
  }

  /** Sends what the agent has chosen for campaign calls, for a page that is being closed. */
  sendChoices(): void {
    for (const wish of this.openWishes) void this.add(wish).catch(() => undefined);
    const isUnconfirmed = ({ callid }: WebphoneCall) => !this.confirmations.isRunning(callid);
    for (const call of this.webphoneCallQuery.getAll({ filterBy: isUnconfirmed })) {
      void this.addToDoNotCallList(call); // goes first, because it can't fail here
      if (!isWrapUpRequired(call) || !call.campaign?.dispositionId) continue;
      if (!isCallIdle(call)) this.endAtOnce(call.callid);
      this.webphoneCallMethodsService.sendDispositionAtOnce(call.callid);
    }
  }

  /** The platform takes an outcome after the end of its call, of which this page hears no more. */
  private endAtOnce(callid: string): void {
    this.webphoneCallMethodsService.hangup({ callid, force: true }).catch(() => undefined);
    this.webphoneCallStateService.updateIdleDate(callid);
  }

  private async close(callid: string): Promise<void> {
    const call = this.webphoneCallQuery.getEntity(callid);
    const tag = `[WebphoneCampaignService.ConfirmCall]: Call ${callid}`;
    if (!call) throw new Error(`${tag} not found`);
    if (!call.campaign) throw new Error(`${tag} is not a campaign call`);
    // The timer would confirm the call a second time.
    this.webphoneCallStateService.updateCampaignConfirmTimeout(callid, null);
    void this.addToDoNotCallList(call);
    await this.webphoneCallMethodsService
      .sendDisposition(callid)
      .catch((error: unknown) => console.error('[WebphoneCampaignService.ConfirmCall] #2:', error));
    this.webphoneCallMethodsService.disconnect(callid);
  }

  private async addToDoNotCallList({ campaign, startedParty }: WebphoneCall): Promise<void> {
    if (!campaign?.doNotCall || !startedParty) return;
    const wish = { campaignId: campaign.id, number: startedParty.number };
    this.openWishes.add(wish);
    this.holdWindow();
    const delay = (error: unknown) => (isFinal(error) ? throwError(() => error) : timer(RETRY_MS));
    try {
      await firstValueFrom(
        defer(() => this.add(wish)).pipe(timeout(ANSWER_WAIT_MS), retry({ delay })),
      );
    } catch (error) {
      console.error('[WebphoneCampaignService.ConfirmCall] #1:', toLoggedError(error));
      const isListFull = isRefusal(error) && error.status === TdncErrorStatus.Limit;
      // Nothing else on the page names the number any more.
      const options = { preventAutoclose: true };
      if (isListFull) this.toast.openWarning(tdncLimitReachedMessage(wish.number), options);
      else this.toast.openError(tdncNotAddedMessage(wish.number), options);
    } finally {
      this.openWishes.delete(wish);
      this.holdWindow();
    }
  }

  private add({ campaignId, number }: DoNotCallWish): Promise<void> {
    return this.tdncCampaignController.addNumberToTdnc(campaignId, number);
  }

  private holdWindow(): void {
    this.windowUnloadController.updateBeforeUnloadValue('do-not-call', this.openWishes.size > 0);
  }
}
