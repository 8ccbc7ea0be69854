import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { NotificationTexts } from '@core/toasts/notification-texts.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { isExtension } from '@core/utils/phone-utils.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import { combineLatest, filter, firstValueFrom, timeout } from 'rxjs';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';
import {
  type HangupRequest,
  WebphoneCallMethodsService,
} from '../call-control/webphone-call-methods.service';
import { CallCommandId } from '../calls/call-command.model';
import {
  ECHO_NUMBER,
  getSupervisionModeChange,
  hasPartyNumber,
  isCallIdle,
  isConsultativeCall,
  WebphoneSupervisionCallUtils,
} from '../calls/call-rules.model';
import { buildSipLink, type SipLink, type SipLinkRequest } from '../calls/sip-link.model';
import { IdleReason, type SessionCall, type WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import {
  WebphoneCallInProgressError,
  WebphoneCallNotFoundError,
  WebphoneCallReferenceError,
  WebphoneNoBusinessNumberError,
  WebphoneNumberInCallError,
  WebphoneRefusal,
  WebphoneUninitializedError,
} from '../state/webphone-error.model';
import { MicrophoneNotAllowedError } from '../devices/media-device.model';
import { MediaDevicesStateQuery } from '../devices/media-devices-state.query';
import type { SipUserAgent } from '../sip/sip.model';
import { WebphoneStateQuery } from '../state/webphone-state.query';

export type CallRequest = {
  number?: string;
  uri?: string;
  /** The number that the other side sees as the caller. */
  businessNumber?: string;
};
export type SuperviseCallRequest = {
  /** The guid of the call to supervise. */
  guid: string;
  command: SessionSupervisionMode;
  telNodeId: string;
  businessNumber?: string;
};
export type TransferRequest = { callid: string; to: string };
export type DialRequest = { callid: string; digits: string };

export const holdFailedText = 'The call could not be put on hold. Please try again.';
const resumeFailedText = 'The call could not be taken off hold. Please try again.';
const toneMs = 400;
/** How long the platform may take to carry out a command. */
export const platformTimeoutMs = 5000;
/**
 * If the business numbers take longer than this to load, the call is cancelled, because a late call
 * would surprise the user.
 */
const numbersTimeoutMs = 20_000;
const { isSupervisionCall } = WebphoneSupervisionCallUtils;

/**
 * Carries out the call operations that the user requests. If an operation isn't possible, its
 * method throws an error.
 */
@Service()
export class WebphoneCallMethodsController {
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallStateService = inject(WebphoneCallStateService);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly mediaStateQuery = inject(MediaDevicesStateQuery);
  private readonly webphoneCallMethodsService = inject(WebphoneCallMethodsService);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly toast = inject(ToastNotificationsService);

  /** Calls a phone number or SIP address, and returns the id of the new call. */
  async call({ number, uri, businessNumber }: CallRequest): Promise<string> {
    const isBusy = this.getOngoingCalls().length > 0;
    const dialling = this.dialUnlessBusy(isBusy, async (userAgent) => {
      const { link, number: dialledNumber = '' } = await this.buildLink({ number, uri });
      userAgent.setDisplayName(businessNumber ?? (await this.chooseBusinessNumber(dialledNumber)));
      const session = await this.webphoneCallMethodsService.call(link);
      return session.id;
    });
    return this.showUnexpectedError(dialling);
  }

  /**
   * Starts to supervise a colleague's call, or changes the mode if the user is already supervising
   * it.
   */
  async superviseCall(request: SuperviseCallRequest): Promise<void> {
    const { guid, command, telNodeId, businessNumber } = request;
    const existingCall = this.webphoneCallQuery.getCall(guid);
    const supervisionCall = existingCall && isSupervisionCall(existingCall) ? existingCall : null;
    const allowedCallCount = supervisionCall ? 1 : 0;
    const isBusy = this.getOngoingCalls().length > allowedCallCount;
    await this.dialUnlessBusy(isBusy, async (userAgent) => {
      if (supervisionCall) return this.endAndRedialInMode(supervisionCall, command);
      const { link } = await this.buildLink({ number: ECHO_NUMBER });
      userAgent.setDisplayName(businessNumber ?? (await this.chooseBusinessNumber(ECHO_NUMBER)));
      const options = { guid, telNodeId, supervisionMode: command };
      await this.webphoneCallMethodsService.call(link, options);
    });
  }

  /**
   * Ends the user's supervision call, unless it already supervises the call with this `guid`. Calls
   * that the user has intercepted continue.
   */
  async endOtherSupervision(guid: string): Promise<void> {
    const isOtherSupervision = (call: WebphoneCall) =>
      isSupervisionCall(call) && !isCallIdle(call) && call.guid !== guid;
    const otherSupervision = this.webphoneCallQuery.getAll().find(isOtherSupervision);
    if (!otherSupervision?.guid) return;
    // The call can't be ended while its supervision mode is changing, so wait for the change first.
    const modeChangeFinished$ = this.webphoneCallQuery.selectCall(otherSupervision.guid).pipe(
      filter((call) => !call || getSupervisionModeChange(call) === 'none'),
      timeout(platformTimeoutMs),
    );
    const callToEnd = await firstValueFrom(modeChangeFinished$);
    if (!callToEnd || isCallIdle(callToEnd)) return;
    const { callid } = callToEnd;
    await this.hangup({ callid });
    const ended$ = this.webphoneCallQuery.selectEntity(callid).pipe(
      filter((call) => !call || isCallIdle(call)),
      timeout(platformTimeoutMs),
    );
    await firstValueFrom(ended$);
  }

  /** Transfers the call. The user stays connected until the new party picks up. */
  async transfer(request: TransferRequest): Promise<void> {
    const { callid } = request;
    if (this.getCallWhileOnline(callid).isTransferring) return;
    this.webphoneCallStateService.updateTransferring(callid, true);
    try {
      await this.sendDialCommand(request, CallCommandId.Transfer);
    } catch (error) {
      this.webphoneCallStateService.updateTransferring(callid, false);
      throw error;
    }
  }

  consultative(request: TransferRequest): Promise<void> {
    return this.sendDialCommand(request, CallCommandId.DialConsultant);
  }

  /** Merges a consultation with its main call. `callid` is the id of the consultation. */
  async mergeConsultativeCall({ callid }: { callid: string }): Promise<void> {
    const { parentReferenceId } = this.getCallWhileOnline(callid);
    if (!parentReferenceId) throw new WebphoneCallReferenceError();
    const command = { id: CallCommandId.MergeAll };
    await this.showCommandFailure(
      this.webphoneCallMethodsService.command({ callid: parentReferenceId, command }),
    );
  }

  /** Makes another call active and resumes it. */
  async switchCalls(request: { callid?: string } = {}): Promise<boolean> {
    this.getConnectedUserAgent();
    return this.webphoneCallMethodsService.switchCalls(request);
  }

  answer(request: { callid: string }): Promise<void> {
    return this.showUnexpectedError(this.webphoneCallMethodsService.answer(request));
  }

  async hangup(request: HangupRequest): Promise<void> {
    const call = this.webphoneCallQuery.getCall(request.callid);
    const name = call && getHangupReason(call, request);
    if (name) {
      this.webphoneCallStateService.updateIdleReason(call.callid, { name, origin: 'local' });
    }
    try {
      await this.showUnexpectedError(this.webphoneCallMethodsService.hangup(request));
    } catch (error) {
      if (name) this.webphoneCallStateService.updateIdleReason(call.callid, null);
      throw error;
    }
  }

  /** Sends the digits as tones, one after another, even if the user presses the keys faster. */
  dial({ callid, digits }: DialRequest): void {
    const call = this.getCallWhileOnline(callid);
    if (isCallIdle(call)) throw new WebphoneCallNotFoundError();
    // Remove all other characters, because they would make the browser reject all of the tones.
    const tones = digits.replace(/[^\dA-D#*,]/gi, '');
    call.dtmf?.insertDTMF(call.dtmf.toneBuffer + tones, toneMs);
  }

  toggleHold(callid: string): Promise<void> {
    const isHeld = !!this.webphoneCallQuery.getEntity(callid)?.isHold;
    const change = this.webphoneCallMethodsService.toggleHold(callid);
    return this.showCommandFailure(change, isHeld ? resumeFailedText : holdFailedText);
  }

  toggleMute(callid: string): void {
    if (this.getCall(callid).session.isMuted) this.unmute(callid);
    else this.mute(callid);
  }

  mute(callid: string): void {
    this.getCall(callid).session.mute();
    this.webphoneCallStateService.updateMute(callid, true);
  }

  unmute(callid: string): void {
    this.getCall(callid).session.unmute();
    this.webphoneCallStateService.updateMute(callid, false);
  }

  /**
   * Shows a toast if the operation fails unexpectedly, for example because another program is using
   * the microphone. If the call was refused, the softphone already shows the reason.
   */
  private async showUnexpectedError<Result>(operation: Promise<Result>): Promise<Result> {
    try {
      return await operation;
    } catch (error) {
      const isRefusal =
        error instanceof WebphoneRefusal || error instanceof MicrophoneNotAllowedError;
      if (!isRefusal) this.toast.openDefaultError();
      throw error;
    }
  }

  /**
   * Shows a toast if the command fails. Otherwise the user wouldn't notice, because the call looks
   * the same as before.
   */
  async showCommandFailure<Result>(
    command: Promise<Result>,
    message: string = NotificationTexts.error,
  ): Promise<Result> {
    try {
      return await command;
    } catch (error) {
      this.toast.openError(message);
      throw error;
    }
  }

  private getOngoingCalls(): readonly WebphoneCall[] {
    return this.webphoneCallQuery.getAll({ filterBy: (call) => !isCallIdle(call) });
  }

  private getConnectedUserAgent(): SipUserAgent {
    const { userAgent } = this.webphoneStateQuery;
    if (!userAgent?.isConnected) throw new WebphoneUninitializedError();
    return userAgent;
  }

  private getCall(callid: string): SessionCall {
    const call = this.webphoneCallQuery.getCall(callid);
    if (!call) throw new WebphoneCallNotFoundError();
    return call;
  }

  private getCallWhileOnline(callid: string): SessionCall {
    this.getConnectedUserAgent();
    return this.getCall(callid);
  }

  private async dialUnlessBusy<Result>(
    isBusy: boolean,
    dial: (userAgent: SipUserAgent) => Promise<Result>,
  ): Promise<Result> {
    const userAgent = this.getConnectedUserAgent();
    const { isMicrophoneAllowed } = this.mediaStateQuery.getValue();
    if (!isMicrophoneAllowed) throw new MicrophoneNotAllowedError();
    if (isBusy) throw new WebphoneCallInProgressError();
    return this.webphoneCallMethodsService.whileDialling(() => dial(userAgent));
  }

  private async endAndRedialInMode(
    { callid }: SessionCall,
    command: SessionSupervisionMode,
  ): Promise<void> {
    this.webphoneCallStateService.startSupervisionModeChange(callid, command);
    await this.hangup({ callid, force: true }); // The call is then redialled in the new mode
  }

  /** Sends a command that makes the platform dial another number. */
  private async sendDialCommand({ callid, to }: TransferRequest, id: CallCommandId): Promise<void> {
    const call = this.getCallWhileOnline(callid);
    if (hasPartyNumber(call, to)) throw new WebphoneNumberInCallError(to);
    const { link } = await this.buildLink({ number: to, softphone: true });
    const args = { callerInfo: call.target.number, number: link };
    await this.showCommandFailure(
      this.webphoneCallMethodsService.command({ callid, command: { id, args } }),
    );
  }

  private async buildLink(
    request: Pick<SipLinkRequest, 'number' | 'uri'> & { softphone?: boolean },
  ): Promise<SipLink> {
    const { telephonyId } = await this.configStateQuery.getWebphoneConnectionConfig();
    const webRtcProxy = this.webphoneStateQuery.webRtcProxy ?? '';
    const sipLink = buildSipLink({ softphone: false, ...request, webRtcProxy, telephonyId });
    if (!sipLink.link) throw new Error('There is no number to call');
    return sipLink;
  }

  /**
   * Returns the business number to call from. If the user has no number for calling clients, the
   * first number is still used to call colleagues and to supervise calls.
   */
  private async chooseBusinessNumber(dialledNumber: string): Promise<string> {
    const { cached, error } = this.businessNumbersQuery.getValue();
    // Fail now. Otherwise the call would start much later, when the numbers have finally loaded.
    const hasLoadFailed = !cached && !!error;
    if (hasLoadFailed) throw new Error('The business numbers could not be loaded');
    // Wait for the business numbers. If a link started the application, they may still be loading.
    const numbersLoaded$ = combineLatest([
      this.webphoneStateQuery.businessNumber$,
      this.businessNumbersQuery.withLoading.selectBusinessNumbersForCall(),
    ]).pipe(
      filter(([chosenNumber, numbersForClientCalls]) => {
        const isNoneToChoose = numbersForClientCalls.length === 0;
        return chosenNumber !== null || isNoneToChoose;
      }),
      timeout(numbersTimeoutMs),
    );
    const [chosenNumber] = await firstValueFrom(numbersLoaded$);
    if (chosenNumber) return chosenNumber;
    const isCallToColleague = isExtension(dialledNumber);
    if (!isCallToColleague) throw new WebphoneNoBusinessNumberError();
    const firstNumber = await firstValueFrom(this.businessNumbersQuery.selectFirst());
    if (!firstNumber) throw new WebphoneNoBusinessNumberError();
    return firstNumber.number;
  }
}

/** Returns why the user is ending the call, or null if the SIP session will report the reason. */
function getHangupReason(call: WebphoneCall, { transfer }: HangupRequest): IdleReason | null {
  const isChangingMode = getSupervisionModeChange(call) === 'ending';
  if (transfer && !isChangingMode) return IdleReason.Transfer;
  return isConsultativeCall(call) ? IdleReason.Canceled : null;
}
