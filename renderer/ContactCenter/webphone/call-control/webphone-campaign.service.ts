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

/** A client's phone number that the campaign must not call again. */
type DoNotCallEntry = { campaignId: string; number: string };

const RETRY_MS = 10 * MS_IN_SECOND;

/** Whether retrying is pointless. Timeouts (408) and rate limits (429) are only temporary. */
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
  /** Do-not-call entries that the service hasn't confirmed yet. */
  private readonly unconfirmedEntries = new Set<DoNotCallEntry>();

  /** Keeps the ended call until the agent confirms its outcome or the wrap-up time runs out. */
  async startWrapUp({ callid, campaign }: WebphoneCall): Promise<void> {
    if (!campaign) return;
    this.webphoneCallStateService.updateCampaignStatus(callid, 'wrapup');
    const selection$ = this.campaignsQuery.selectEntity(campaign.id, { preventReload: false });
    const record = await firstValueFrom(selection$);
    if (!record) {
      throw new Error(`[OnCallIdle]: Campaign for call ${callid}, is not found: ${campaign.id}`);
    }
    const seconds = getWrapUpTimeSecs(record);
    if (!this.webphoneCallQuery.hasEntity(callid)) return; // The agent has already confirmed the call
    const confirm = () =>
      this.confirmCall(callid).catch((error: unknown) =>
        console.error(`[ConfirmCall]: Can't confirm the call ${callid}`, error),
      );
    this.webphoneCallStateService.updateCampaignConfirmTimeout(
      callid,
      setTimeout(confirm, seconds * 1000),
    );
  }

  /** Reports the call's outcome and then removes the call. Failed requests are retried in the background. */
  confirmCall(callid: string): Promise<void> {
    return this.confirmations.run(callid, () => this.sendAndRemove(callid));
  }

  /** Sends the outcomes and do-not-call entries chosen so far, because the page is closing. */
  sendChoices(): void {
    for (const entry of this.unconfirmedEntries) void this.addEntry(entry).catch(() => undefined);
    const isUnconfirmed = ({ callid }: WebphoneCall) => !this.confirmations.isRunning(callid);
    for (const call of this.webphoneCallQuery.getAll({ filterBy: isUnconfirmed })) {
      void this.addToDoNotCallList(call); // Do this first, because the next steps may throw
      if (!isWrapUpRequired(call) || !call.campaign?.dispositionId) continue;
      if (!isCallIdle(call)) this.endAtOnce(call.callid);
      this.webphoneCallMethodsService.sendDispositionAtOnce(call.callid);
    }
  }

  /**
   * Marks the call as ended without waiting for the platform. The platform accepts an outcome only for
   * ended calls, and the page closes before it can confirm the end.
   */
  private endAtOnce(callid: string): void {
    this.webphoneCallMethodsService.hangup({ callid, force: true }).catch(() => undefined);
    this.webphoneCallStateService.updateIdleDate(callid);
  }

  private async sendAndRemove(callid: string): Promise<void> {
    const call = this.webphoneCallQuery.getEntity(callid);
    const tag = `[WebphoneCampaignService.ConfirmCall]: Call ${callid}`;
    if (!call) throw new Error(`${tag} not found`);
    if (!call.campaign) throw new Error(`${tag} is not a campaign call`);
    // Cancel the timer, which would otherwise confirm the call a second time.
    this.webphoneCallStateService.updateCampaignConfirmTimeout(callid, null);
    void this.addToDoNotCallList(call);
    await this.webphoneCallMethodsService
      .sendDisposition(callid)
      .catch((error: unknown) => console.error('[WebphoneCampaignService.ConfirmCall] #2:', error));
    this.webphoneCallMethodsService.disconnect(callid);
  }

  private async addToDoNotCallList({ campaign, startedParty }: WebphoneCall): Promise<void> {
    if (!campaign?.doNotCall || !startedParty) return;
    const entry = { campaignId: campaign.id, number: startedParty.number };
    this.unconfirmedEntries.add(entry);
    this.updateCloseWarning();
    const delay = (error: unknown) => (isFinal(error) ? throwError(() => error) : timer(RETRY_MS));
    try {
      await firstValueFrom(
        defer(() => this.addEntry(entry)).pipe(timeout(ANSWER_WAIT_MS), retry({ delay })),
      );
    } catch (error) {
      console.error('[WebphoneCampaignService.ConfirmCall] #1:', toLoggedError(error));
      const isListFull = isRefusal(error) && error.status === TdncErrorStatus.Limit;
      // Keep the toast open, because the number is no longer visible anywhere else.
      const options = { preventAutoclose: true };
      if (isListFull) this.toast.openWarning(tdncLimitReachedMessage(entry.number), options);
      else this.toast.openError(tdncNotAddedMessage(entry.number), options);
    } finally {
      this.unconfirmedEntries.delete(entry);
      this.updateCloseWarning();
    }
  }

  private addEntry({ campaignId, number }: DoNotCallEntry): Promise<void> {
    return this.tdncCampaignController.addNumberToTdnc(campaignId, number);
  }

  private updateCloseWarning(): void {
    this.windowUnloadController.updateBeforeUnloadValue(
      'do-not-call',
      this.unconfirmedEntries.size > 0,
    );
  }
}
