import { inject, Service } from '@angular/core';
import { transaction } from '@core/store/transaction';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import type { User } from '@data/users/user.model';
import { releaseMediaStream } from '../devices/media-stream.model';
import {
  type ConsultativeCallDetails,
  mapCallCampaignMode,
  type SessionCallDetails,
} from './call-builders.model';
import type { CallDataDetails } from './call-message.model';
import { findSuccessor, isCallIdle, WebphoneCampaignCallUtils } from './call-rules.model';
import { PartyHelper } from './party-helper';
import type {
  CallCampaign,
  CallCampaignStatus,
  CallIdleReason,
  CallParty,
  CallSupervision,
  WebphoneCall,
} from './webphone-call.model';
import { WebphoneCallQuery } from './webphone-call.query';
import { WebphoneCallStore } from './webphone-call.store';
import type { SipSession } from '../sip/sip.model';
import { WebphoneCallInternalService } from './webphone-call-internal.service';

export type AddCallRequest = { setActiveCall?: boolean } & (
  | { type: 'session'; details: SessionCallDetails }
  | { type: 'consultative'; details: ConsultativeCallDetails }
);

/** After holding or resuming a call, the platform needs this long before it accepts a switch. */
const switchPauseMs = 1000;
const { isCampaignCallPreviewMode } = WebphoneCampaignCallUtils;

/** All changes to calls and their sessions go through this service. */
@Service()
export class WebphoneCallStateService {
  private readonly store = inject(WebphoneCallStore);
  private readonly query = inject(WebphoneCallQuery);
  private readonly internalService = inject(WebphoneCallInternalService);
  private readonly partyHelper = inject(PartyHelper);
  /** For each call id, the timer that allows switching again after `switchPauseMs`. */
  private readonly switchPauseTimers = new Map<string, ReturnType<typeof setTimeout>>();

  /** Stores the call as soon as its details are complete, unless its session has already ended. */
  async addCall({ setActiveCall, ...request }: AddCallRequest): Promise<void> {
    const call =
      request.type === 'session'
        ? await this.addSessionCall(request.details)
        : await this.addConsultativeCall(request.details);
    if (!call) return;
    if (setActiveCall) this.updateActiveCall(call.callid);
    if (!call.startedParty) return;
    this.resolveSecondaryCallParties(call.callid).catch((error: unknown) =>
      console.error("[WebphoneCall]: Can't resolve secondary parties", error),
    );
  }

  private async addSessionCall(details: SessionCallDetails): Promise<WebphoneCall | null> {
    const call = await this.internalService.createSessionCall(details);
    if (details.session.isEnded) {
      this.releaseAudio(call);
      return null;
    }
    this.store.webphoneSessions.set(call.callid, details.session);
    this.store.add(call);
    return call;
  }

  private async addConsultativeCall(details: ConsultativeCallDetails): Promise<WebphoneCall> {
    const { callid } = details.parentReference;
    const parent = this.query.getCall(callid);
    if (!parent) {
      throw new Error(
        `[WebphoneCallStateService.AddCall]: Parent call has no been found: ${callid}`,
      );
    }
    const call = await this.internalService.createConsultativeCall(details, parent);
    transaction(() => {
      this.store.webphoneSessions.set(call.callid, parent.session);
      this.store.add(call);
      this.updateConsultativeReference(callid, call.callid);
    });
    return call;
  }

  /**
   * Looks up the parties' interactions. This happens after the call is stored, so that it doesn't
   * delay the ringing.
   */
  async resolveSecondaryCallParties(callid: string): Promise<void> {
    const tag = '[WebphoneCallStateService.ResolveSecondaryCallParties]';
    const call = this.query.getEntity(callid);
    if (!call) throw new Error(`${tag}: Call not found: ${callid}`);
    const { startedParty } = call;
    if (!startedParty) throw new Error(`${tag}: Started party is undefined: ${callid}`);
    const parties = await this.partyHelper.resolveSecondaryCallParties(startedParty, call.parties);
    // Discard the result if the platform has sent a newer party list in the meantime.
    const havePartiesChanged = this.query.getEntity(callid)?.parties !== call.parties;
    if (havePartiesChanged) return;
    const resolvedStartedParty = parties.find(({ number }) => number === startedParty.number);
    this.store.update(callid, { parties, startedParty: resolvedStartedParty ?? startedParty });
  }

  updateActiveCall(callid: string | null): void {
    transaction(() => {
      this.store.setActive(callid);
      if (callid !== null) this.store.update(callid, { lastActiveDate: new Date() });
    });
  }

  updatePreviousCall(previousCall: WebphoneCall): void {
    this.store.update({ previousCall });
  }

  /**
   * Removes a call. A main call and its consultation share their audio, so the audio is released
   * only after both have been removed.
   */
  removeCall(callid: string): void {
    const call = this.query.getEntity(callid);
    this.store.webphoneSessions.delete(callid);
    this.clearSwitchPauseTimer(callid);
    if (!call) return;
    this.store.remove(callid);
    if (this.findCallsWithSameAudio(call).length === 0) this.releaseAudio(call);
  }

  /** Gives the call a new id after a redial, or when a consultation replaces its main call. */
  updateCallid(callid: string, newCallid: string, session?: SipSession): void {
    const { webphoneSessions } = this.store;
    const continuedSession = session ?? webphoneSessions.get(callid);
    webphoneSessions.delete(callid);
    if (continuedSession) webphoneSessions.set(newCallid, continuedSession);
    // The timer that would allow switching again only knows the old id, so allow switching now.
    this.clearSwitchPauseTimer(callid);
    this.store.update(callid, { callid: newCallid, canSwitch: true });
  }

  updateGuid(callid: string, guid: string): void {
    this.store.update(callid, { guid });
  }

  updateOrigin(callid: string, origin: string): void {
    this.store.update(callid, { origin });
  }

  updateConnectedDate(callid: string, connectedDate = new Date()): void {
    this.store.update(callid, { connectedDate });
  }

  /**
   * Marks the call as ended and releases its microphone, because an ended call can stay in the
   * store until its wrap-up is over.
   */
  updateIdleDate(callid: string, idleDate = new Date()): void {
    const mediaStream = this.query.getEntity(callid)?.mediaStream;
    this.store.update(callid, { idleDate, mediaStream: null });
    if (mediaStream) releaseMediaStream(mediaStream);
  }

  updateIdleReason(callid: string, idleReason: CallIdleReason | null): void {
    this.store.update(callid, { idleReason });
  }

  updateParentReference(callid: string, parentReferenceId: string | null): void {
    this.store.update(callid, { parentReferenceId });
  }

  updateConsultativeReference(callid: string, consultativeReferenceId: string | null): void {
    this.store.update(callid, { consultativeReferenceId });
  }

  updateStartedParty(callid: string, startedParty: CallParty | null): void {
    this.store.update(callid, { startedParty });
  }

  updateParties(callid: string, parties: readonly CallParty[]): void {
    this.store.update(callid, (call) => ({ parties, successor: findSuccessor(call, parties) }));
  }

  updateCallControlEnabled(callid: string, isCallControlEnabled: boolean): void {
    this.store.update(callid, { isCallControlEnabled });
  }

  updateConsultativeCallEnabled(callid: string, isConsultativeCallEnabled: boolean): void {
    this.store.update(callid, { isConsultativeCallEnabled });
  }

  updateHold(callid: string, isHold: boolean): void {
    this.store.update(callid, { isHold });
    this.clearSwitchPauseTimer(callid);
    const allowSwitch = () => this.updateCanSwitch(callid, true);
    this.switchPauseTimers.set(callid, setTimeout(allowSwitch, switchPauseMs));
  }

  updateTransferring(callid: string, isTransferring: boolean): void {
    this.store.update(callid, { isTransferring });
  }

  /** Lets the call ring until the user answers or rejects it. */
  cancelAutoAnswer(callid: string): void {
    this.store.update(callid, { autoAnswerSecs: null });
  }

  updateCanSwitch(callid: string, canSwitch: boolean): void {
    this.clearSwitchPauseTimer(callid);
    this.store.update(callid, { canSwitch });
  }

  /**
   * Mutes or unmutes a call together with its consultation or main call, which uses the same
   * microphone.
   */
  updateMute(callid: string, isMuted: boolean): void {
    this.updateCallsWithSameAudio(callid, { isMuted });
  }

  updateDtmf(callid: string, dtmf: RTCDTMFSender): void {
    this.updateCallsWithSameAudio(callid, { dtmf });
  }

  /** Stores the call's new microphone stream, and stops the old one to release its microphone. */
  updateMediaStream(callid: string, mediaStream: MediaStream): void {
    const call = this.query.getEntity(callid);
    // The call ended while the microphone was opening.
    if (!call || isCallIdle(call)) return releaseMediaStream(mediaStream);
    this.updateCallsWithSameAudio(callid, { mediaStream });
    if (call.mediaStream && call.mediaStream !== mediaStream) releaseMediaStream(call.mediaStream);
  }

  updateSuperviseCommand(callid: string, command: SessionSupervisionMode): void {
    this.updateSupervision(callid, { command });
  }

  updateSuperviseInterceptor(callid: string, interceptorParty: User): void {
    this.updateSupervision(callid, { interceptorParty });
  }

  updateSupervisionParties(callid: string, parties: CallSupervision['parties']): void {
    this.updateSupervision(callid, { parties });
  }

  /** Stores the new mode of a supervision call, and marks the call as being redialled. */
  startSupervisionModeChange(callid: string, command: SessionSupervisionMode): void {
    this.store.update(callid, ({ supervision }) => ({
      retrying: true,
      retryingAttempts: 1,
      supervision: { ...supervision, command },
    }));
  }

  /** Records whether a supervision call is being redialled, and counts the attempts. */
  updateRetry(callid: string, retrying: boolean): void {
    this.store.update(callid, ({ retryingAttempts }) => ({
      retrying,
      retryingAttempts: retrying ? retryingAttempts + 1 : 0,
    }));
  }

  /**
   * Marks all campaign previews as having rung. Otherwise a preview would ring again after another
   * call has stopped ringing.
   */
  silencePreviews(): void {
    const previews = this.query.getAll({ filterBy: isCampaignCallPreviewMode });
    const callids = previews.map(({ callid }) => callid);
    this.store.update(callids, { hasRung: true });
  }

  updateCallToCampaign(callid: string, details: CallDataDetails): void {
    const { campid, campname, campmode, sessid } = details;
    if (!campid || !campname || campmode === undefined || !sessid) {
      throw new Error(
        `[WebphoneCallStateService.UpdateCallToCampaign]: Call ${callid} is not a campaign call (${[campid, campname, campmode, sessid].join()})`,
      );
    }
    this.store.update(callid, ({ campaign }) => ({
      direction: 'Outcamp',
      campaign: {
        status: 'accepted',
        dispositionId: null,
        wrapUpRequired: false,
        doNotCall: false,
        confirmTimeout: null,
        ...campaign,
        id: campid,
        name: campname,
        mode: mapCallCampaignMode(campmode),
        sessionId: sessid,
      },
    }));
  }

  updateCampaignStatus(callid: string, status: CallCampaignStatus): void {
    this.store.update(callid, ({ campaign }) => ({
      campaign: campaign && { ...campaign, status },
    }));
  }

  updateWrapUpRequired(callid: string, wrapUpRequired: boolean): void {
    const message = `[WebphoneCallStateService.UpdateWrapUpRequired]: Campaign for call ${callid} is not found`;
    this.updateCampaign(callid, { wrapUpRequired }, message);
  }

  updateCampaignAgentDisposition(callid: string, dispositionId: string): void {
    const errorMessage = notCampaignCall('UpdateCampaignDisposition', callid);
    this.updateCampaign(callid, { dispositionId }, errorMessage);
  }

  updateDoNotCall(callid: string, doNotCall: boolean): void {
    this.updateCampaign(callid, { doNotCall }, notCampaignCall('UpdateDoNotCall', callid));
  }

  /** Stores the timer that ends the wrap-up. Null cancels the current timer. */
  updateCampaignConfirmTimeout(callid: string, confirmTimeout: number | null): void {
    const previousTimeout = this.query.getEntity(callid)?.campaign?.confirmTimeout;
    const errorMessage = notCampaignCall('UpdateCampaignConfirmTimeout', callid);
    this.updateCampaign(callid, { confirmTimeout }, errorMessage);
    if (confirmTimeout === null) clearTimeout(previousTimeout ?? undefined);
  }

  /**
   * Cancels the timer from the previous hold, which could otherwise allow switching during the next
   * one.
   */
  private clearSwitchPauseTimer(callid: string): void {
    clearTimeout(this.switchPauseTimers.get(callid));
    this.switchPauseTimers.delete(callid);
  }

  private updateCampaign(
    callid: string,
    change: Partial<CallCampaign>,
    errorMessage: string,
  ): void {
    this.store.update(callid, ({ campaign }) => {
      if (!campaign) throw new Error(errorMessage);
      return { campaign: { ...campaign, ...change } };
    });
  }

  private updateSupervision(callid: string, change: Partial<CallSupervision>): void {
    this.store.update(callid, ({ supervision }) => ({
      supervision: { ...supervision, ...change },
    }));
  }

  /** Updates the call and the related consultation or main call that uses the same session. */
  private updateCallsWithSameAudio(callid: string, change: Partial<WebphoneCall>): void {
    const call = this.query.getEntity(callid);
    if (!call) return;
    const callids = this.findCallsWithSameAudio(call).map((other) => other.callid);
    this.store.update(callids, change);
  }

  /** Returns all calls with the same audio context. A main call and its consultation share one. */
  private findCallsWithSameAudio({ audioContext }: WebphoneCall): readonly WebphoneCall[] {
    return this.query.getAll({ filterBy: (other) => other.audioContext === audioContext });
  }

  /**
   * Releases the microphone last, because the audio context uses it until the context is closed.
   */
  private releaseAudio({ audioElement, audioContext, mediaStream }: WebphoneCall): void {
    audioElement.remove();
    audioElement.srcObject = null;
    void audioContext
      .close()
      .catch((error: unknown) => console.warn('[WebphoneCallStateService.releaseAudio]:', error))
      .finally(() => mediaStream && releaseMediaStream(mediaStream));
  }
}

const notCampaignCall = (operation: string, callid: string): string =>
  `[WebphoneCallStateService.${operation}]: This is (${callid}) not a campaign call`;
