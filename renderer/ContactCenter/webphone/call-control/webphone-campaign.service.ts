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
import { defer, firstValueFrom, type Observable, retry, throwError, timeout, timer } from 'rxjs';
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

const waitBeforeRetry = (error: unknown): Observable<unknown> =>
  isFinal(error) ? throwError(() => error) : timer(RETRY_MS);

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
    const campaign$ = this.campaignsQuery.selectEntity(campaign.id, { preventReload: false });
    const loadedCampaign = await firstValueFrom(campaign$);
    if (!loadedCampaign) {
      throw new Error(`[OnCallIdle]: Campaign for call ${callid}, is not found: ${campaign.id}`);
    }
    const wrapUpSeconds = getWrapUpTimeSecs(loadedCampaign);
    if (!this.webphoneCallQuery.hasEntity(callid)) return; // Already confirmed by the agent
    const confirmOrLog = () =>
      this.confirmCall(callid).catch((error: unknown) =>
        console.error(`[ConfirmCall]: Can't confirm the call ${callid}`, error),
      );
    const confirmTimeout = setTimeout(confirmOrLog, wrapUpSeconds * 1000);
    this.webphoneCallStateService.updateCampaignConfirmTimeout(callid, confirmTimeout);
  }

  /**
   * Reports the call's outcome and then removes the call. Failed requests are retried in the
   * background.
   */
  confirmCall(callid: string): Promise<void> {
    return this.confirmations.run(callid, () => this.sendOutcomeAndRemoveCall(callid));
  }

  /** Sends the outcomes and do-not-call entries chosen so far, because the page is closing. */
  sendUnconfirmedChoices(): void {
    for (const entry of this.unconfirmedEntries) {
      void this.sendDoNotCallEntry(entry).catch(() => undefined);
    }
    const isNotBeingConfirmed = ({ callid }: WebphoneCall) => !this.confirmations.isRunning(callid);
    for (const call of this.webphoneCallQuery.getAll({ filterBy: isNotBeingConfirmed })) {
      void this.addToDoNotCallList(call); // Do this first, because the next step may throw
      this.sendOutcomeAtOnce(call);
    }
  }

  private sendOutcomeAtOnce(call: WebphoneCall): void {
    const hasOutcome = !!call.campaign?.dispositionId;
    if (!isWrapUpRequired(call) || !hasOutcome) return;
    if (!isCallIdle(call)) this.markAsEndedAtOnce(call.callid);
    this.webphoneCallMethodsService.sendDispositionAtOnce(call.callid);
  }

  /**
   * Ends the call, so that the platform accepts its outcome. Doesn't wait for the platform to
   * confirm the end, because the page is closing.
   */
  private markAsEndedAtOnce(callid: string): void {
    this.webphoneCallMethodsService.hangup({ callid, force: true }).catch(() => undefined);
    this.webphoneCallStateService.updateIdleDate(callid);
  }

  private async sendOutcomeAndRemoveCall(callid: string): Promise<void> {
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
    try {
      await firstValueFrom(
        defer(() => this.sendDoNotCallEntry(entry)).pipe(
          timeout(ANSWER_WAIT_MS),
          retry({ delay: waitBeforeRetry }),
        ),
      );
    } catch (error) {
      console.error('[WebphoneCampaignService.ConfirmCall] #1:', toLoggedError(error));
      this.showDoNotCallError(error, entry.number);
    } finally {
      this.unconfirmedEntries.delete(entry);
      this.updateCloseWarning();
    }
  }

  private sendDoNotCallEntry({ campaignId, number }: DoNotCallEntry): Promise<void> {
    return this.tdncCampaignController.addNumberToTdnc(campaignId, number);
  }

  private showDoNotCallError(error: unknown, number: string): void {
    const isListFull = isRefusal(error) && error.status === TdncErrorStatus.Limit;
    // Keep the toast open, because the number is no longer visible anywhere else.
    const options = { preventAutoclose: true };
    if (isListFull) this.toast.openWarning(tdncLimitReachedMessage(number), options);
    else this.toast.openError(tdncNotAddedMessage(number), options);
  }

  /** Warns a user who closes the page while do-not-call entries are still being saved. */
  private updateCloseWarning(): void {
    const hasUnconfirmedEntries = this.unconfirmedEntries.size > 0;
    this.windowUnloadController.updateBeforeUnloadValue('do-not-call', hasUnconfirmedEntries);
  }
}
