import { inject, Service } from '@angular/core';
import { transaction } from '@core/store/transaction';
import { SharedTasks } from '@core/utils/task-queues.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import { firstValueFrom } from 'rxjs';
import { releaseMediaStream } from '../devices/media-stream.model';
import { WebphoneRtcAudioHelperService } from '../calls/webphone-rtc-audio-helper.service';
import type { CallAudio } from '../calls/call-builders.model';
import {
  type CallCommand,
  CallCommandId,
  createWrapUpEndMessage,
} from '../calls/call-command.model';
import { toLoggedCall } from '../calls/call-log.model';
import type { InfoParty } from '../calls/call-message.model';
import {
  findNextActiveCall,
  isCallIdle,
  isCampaignCall,
  isConsultativeCall,
  isIncomingCall,
  isRingingHere,
  isTalking,
  isTalkingOrDialling,
  maySwitch,
} from '../calls/call-rules.model';
import { PartyHelper } from '../calls/party-helper';
import type {
  CallCampaign,
  CallParty,
  CallSupervision,
  SessionCall,
  WebphoneCall,
} from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import {
  WebphoneCallInProgressError,
  WebphoneCallNotFoundError,
  WebphoneNothingToSwitchError,
  WebphoneSwitchNotAllowedError,
  WebphoneUninitializedError,
} from '../state/webphone-error.model';
import type { SipSession } from '../sip/sip.model';
import { WebphoneStateQuery } from '../state/webphone-state.query';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';
import { CommandSender } from './command-sender';
import { WrapUpMessages } from './wrap-up-messages';

export type CallOptions = {
  /** The existing microphone stream, if a supervision call is being redialled in another mode. */
  mediaStream?: MediaStream | null;
  /** The guid of the supervised call. */
  guid?: string | null;
  supervisionMode?: SessionSupervisionMode | null;
  telNodeId?: string | null;
};
export type HangupRequest = {
  callid: string;
  /** Whether hanging up a consultation also ends its main call. */
  force?: boolean;
  /** Completes a transfer: the user leaves, and the others stay connected. */
  transfer?: boolean;
  reason?: HangupReason;
};
type HangupReason = 'ForwardAction' | 'WindowClosed';

/** SIP status codes for rejecting incoming calls. */
const BUSY_HERE = 486;
const statusByReason: Record<HangupReason, number> = {
  ForwardAction: 399,
  WindowClosed: 480, // Declines the call only in this window
};

/** Carries out call operations such as hold, answer and hang up. */
@Service()
export class WebphoneCallMethodsService {
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallStateService = inject(WebphoneCallStateService);
  private readonly audioHelper = inject(WebphoneRtcAudioHelperService);
  private readonly partyHelper = inject(PartyHelper);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly commandSender = inject(CommandSender);
  private readonly wrapUpMessages = inject(WrapUpMessages);
  private readonly answerTasks = new SharedTasks<string>();
  /** True from the user's click until the new call is in the store. */
  private isDialling = false;
  /** For each call id, the latest run of `syncParties`. The results of older runs are ignored. */
  private readonly latestPartySyncs = new Map<string, symbol>();

  async command({ callid, command }: { callid: string; command: CallCommand }): Promise<void> {
    await this.commandSender.send(this.getCallWhileOnline(callid).session, command);
  }

  connect(callid: string, date = new Date()): void {
    this.webphoneCallStateService.updateConnectedDate(callid, date);
  }

  async toggleHold(callid: string): Promise<void> {
    await (this.getCall(callid).isHold ? this.unhold(callid) : this.hold(callid));
  }

  hold(callid: string): Promise<void> {
    return this.changeHold(callid, CallCommandId.Hold);
  }

  /** Resumes a held call, or switches between a main call and its consultation. */
  async unhold(callid: string): Promise<void> {
    const call = this.getCall(callid);
    if (isConsultativeCall(call)) return this.changeHold(callid, CallCommandId.SwitchToConsultant);
    const consultation = this.webphoneCallQuery.getEntity(call.consultativeReferenceId ?? '');
    const isTalkingToConsultant = !!consultation && isTalking(consultation);
    if (isTalkingToConsultant) return this.changeHold(callid, CallCommandId.SwitchToMainCall);
    const resume = CallCommandId.ReturnFromMenu;
    return this.changeHold(callid, resume);
  }

  /**
   * Switches to the given call. Without a `callid`, switches to the related main call or
   * consultation, or else to a neighbouring call in the list.
   */
  async switchCalls({ callid }: { callid?: string } = {}): Promise<boolean> {
    const calls = this.webphoneCallQuery.getAll();
    if (calls.length < 2) throw new WebphoneNothingToSwitchError();
    const activeCall = this.webphoneCallQuery.getActive();
    const nextCall = callid
      ? this.webphoneCallQuery.getEntity(callid)
      : activeCall && this.findCallToSwitchTo(calls, activeCall);
    if (!nextCall) throw new WebphoneCallNotFoundError();
    if (nextCall === activeCall) return false;
    // Put the active call on hold before switching. Between a main call and its consultation, the
    // platform does this itself.
    if (activeCall && !areRelated(activeCall, nextCall)) {
      if (!maySwitch(activeCall) || !maySwitch(nextCall)) throw new WebphoneSwitchNotAllowedError();
      await this.holdIfTalking(activeCall);
    }
    if (nextCall.isHold && !isCallIdle(nextCall)) await this.unhold(nextCall.callid);
    this.changeActiveCall(nextCall.callid);
    return true;
  }

  /**
   * Activates a call that the platform has just connected, and holds the previously active call.
   */
  async activateConnectedCall(callid: string): Promise<void> {
    const activeCall = this.webphoneCallQuery.getActive();
    const connectedCall = this.webphoneCallQuery.getEntity(callid);
    if (!connectedCall || connectedCall === activeCall) return;
    if (activeCall && !areRelated(activeCall, connectedCall)) {
      const isAnswerPending = isRingingHere(activeCall);
      if (isAnswerPending) return;
      await this.holdIfTalking(activeCall).catch((error: unknown) =>
        console.warn('[WebphoneCallMethodsService.activateConnectedCall]:', error),
      );
    }
    this.changeActiveCall(callid);
  }

  changeActiveCall(callid: string | null): void {
    const previousCall = this.webphoneCallQuery.getActive();
    if (previousCall?.callid === callid) return;
    transaction(() => {
      if (previousCall) this.webphoneCallStateService.updatePreviousCall(previousCall);
      this.webphoneCallStateService.updateActiveCall(callid);
    });
  }

  /** Stores the people on the call. If several updates overlap, only the latest one is applied. */
  async syncParties(callid: string, infoParties: readonly InfoParty[]): Promise<void> {
    const call = this.webphoneCallQuery.getEntity(callid);
    if (!call) return;
    const syncId = Symbol(callid);
    this.latestPartySyncs.set(callid, syncId);
    try {
      const parties = await this.partyHelper.resolveCallParties(infoParties, call.startedParty);
      const isLatestSync = this.latestPartySyncs.get(callid) === syncId;
      if (!isLatestSync) return;
      this.latestPartySyncs.delete(callid);
      this.syncSupervisionParties(callid, parties);
      // Leave out supervisors in whisper mode, because only the user hears them.
      const partiesWithoutCoaches = parties.filter(({ role }) => role !== 'Whisper');
      this.webphoneCallStateService.updateParties(callid, partiesWithoutCoaches);
    } catch (error) {
      console.error('[SyncParties]:', error);
    }
  }

  syncSupervisionParties(callid: string, parties: readonly CallParty[]): void {
    const supervisors: Required<CallSupervision['parties']> = { Whisper: [], BargeIn: [] };
    for (const { role, user } of parties) {
      if (!user) continue;
      if (role === 'Whisper' || role === 'BargeIn') supervisors[role].push({ role, user });
    }
    this.webphoneCallStateService.updateSupervisionParties(callid, supervisors);
  }

  /** Throws if the user is already dialling, so that a double click doesn't start two calls. */
  async whileDialling<Result>(dial: () => Promise<Result>): Promise<Result> {
    if (this.isDialling) throw new WebphoneCallInProgressError();
    this.isDialling = true;
    try {
      return await dial();
    } finally {
      this.isDialling = false;
    }
  }

  /**
   * Starts a call to `link`. When a supervision call is redialled, the existing call continues in
   * the new SIP session.
   */
  async call(link: string, options: CallOptions = {}): Promise<SipSession> {
    const { userAgent } = this.webphoneStateQuery;
    if (!userAgent) throw new WebphoneUninitializedError();
    const { mediaStream: existingMicrophone, guid, supervisionMode, telNodeId } = options;
    const headers = createSupervisionHeaders(options);
    if (existingMicrophone) {
      const session = userAgent.call(link, { microphone: existingMicrophone, headers });
      this.moveCallToSession(guid ?? null, session);
      return session;
    }
    const audio = await this.audioHelper.createAudioController({ createMediaStream: true });
    let session: SipSession | undefined;
    try {
      session = userAgent.call(link, { microphone: getMicrophoneStream(audio), headers });
      const details = { link, guid, supervisionMode, telNodeId, session, audio, cdata: null };
      await this.webphoneCallStateService.addCall({ type: 'session', details });
      return session;
    } catch (error) {
      if (session && !session.isEnded) session.terminate();
      if (audio.mediaStream) releaseMediaStream(audio.mediaStream);
      void audio.audioContext.close();
      throw error;
    }
  }

  /** Answers a ringing call. Repeated clicks answer it only once. */
  answer({ callid }: { callid: string }): Promise<void> {
    return this.answerTasks.run(callid, () => this.answerRingingCall(callid));
  }

  /**
   * Like `answer`, but does nothing if the user is busy with another call or becomes busy while the
   * microphone is opening.
   */
  answerAutomatically(callid: string): Promise<void> {
    const isStillWanted = () => !this.isBusyWithOtherCall(callid);
    return this.answerTasks.run(callid, () => this.answerRingingCall(callid, isStillWanted));
  }

  /** Whether the user is dialling, answering or talking on another call. */
  isBusyWithOtherCall(callid: string): boolean {
    const isBusyWith = (call: WebphoneCall) =>
      call.callid !== callid && (isTalkingOrDialling(call) || this.isBeingAnswered(call));
    return this.isDialling || this.webphoneCallQuery.getAll().some(isBusyWith);
  }

  /** Whether the user has answered the call, but the platform has not connected it yet. */
  isBeingAnswered(call: WebphoneCall): boolean {
    if (!isRingingHere(call)) return false;
    const session = this.webphoneCallQuery.getCall(call.callid)?.session;
    if (!session || session.isEnded) return false;
    const isAnswering = this.answerTasks.isRunning(call.callid);
    return isAnswering || !session.isRinging;
  }

  async hangup({ callid, force, transfer, reason }: HangupRequest): Promise<void> {
    const call = this.getCallWhileOnline(callid);
    if (isCallIdle(call)) throw new WebphoneCallNotFoundError();
    const mustEndMainCall = force;
    const mustConnectOthers = transfer && !mustEndMainCall;
    if (isConsultativeCall(call) && !mustConnectOthers) {
      const id = mustEndMainCall ? CallCommandId.TerminateAll : CallCommandId.TerminateConsultant;
      return this.command({ callid, command: { id } });
    }
    if (call.session.isEnded) return; // The other side has just hung up
    const canBeRejected = isIncomingCall(call) || isCampaignCall(call);
    const rejectionStatus = reason ? statusByReason[reason] : BUSY_HERE;
    call.session.terminate(canBeRejected ? rejectionStatus : undefined);
  }

  /** Reports the outcome of a campaign call. Without a connection, reports the outcome later. */
  async sendDisposition(callid: string): Promise<void> {
    const { campaign } = this.findWrapUp(callid);
    await firstValueFrom(this.campaignsQuery.selectEntity(campaign.id, { preventReload: true }));
    this.sendDispositionAtOnce(callid);
  }

  /** Reports the outcome without waiting for the campaign to load, because the page is closing. */
  sendDispositionAtOnce(callid: string): void {
    const { guid, idleDate, campaign: callCampaign } = this.findWrapUp(callid);
    const campaign = this.campaignsQuery.getEntity(callCampaign.id);
    const message = createWrapUpEndMessage(guid, idleDate, callCampaign.dispositionId, campaign);
    this.wrapUpMessages.send(message);
  }

  /** Removes a call from the store, by default the active call. */
  disconnect(callid?: string, delayMs?: number): void {
    if (delayMs === undefined) this.disconnectCall(callid);
    else setTimeout(() => this.disconnectCall(callid), delayMs);
  }

  disconnectCall(callid = this.webphoneCallQuery.getActiveId()): void {
    const call = this.webphoneCallQuery.getEntity(callid ?? '');
    if (!call) return;
    transaction(() => this.removeCall(call));
  }

  private getCall(callid: string): SessionCall {
    const call = this.webphoneCallQuery.getCall(callid);
    if (!call) throw new WebphoneCallNotFoundError();
    return call;
  }

  private findWrapUp(callid: string): { guid: string; idleDate: Date; campaign: CallCampaign } {
    const call = this.webphoneCallQuery.getEntity(callid);
    if (!call) throw new WebphoneCallNotFoundError();
    const { guid, idleDate, campaign } = call;
    if (!guid) {
      throw new Error(`[SendDispoition]: Call.guid for call ${callid} cannot be empty`);
    }
    if (!idleDate) throw new Error(`[SendDispoition]: Call ${callid} is not a disconnected call`);
    if (!campaign || !isCampaignCall(call)) {
      throw new Error(`[SendDispoition]: Call ${callid} is not a campaign call`);
    }
    return { guid, idleDate, campaign };
  }

  private getCallWhileOnline(callid: string): SessionCall {
    if (!this.webphoneStateQuery.isConnected) throw new WebphoneUninitializedError();
    return this.getCall(callid);
  }

  private async holdIfTalking(call: WebphoneCall): Promise<void> {
    if (isTalkingOrDialling(call)) await this.hold(call.callid);
  }

  /** Holds or resumes a call, and blocks switching until the platform has responded. */
  private async changeHold(callid: string, commandId: CallCommandId): Promise<void> {
    this.webphoneCallStateService.updateCanSwitch(callid, false);
    try {
      await this.command({ callid, command: { id: commandId } });
    } catch (error) {
      this.webphoneCallStateService.updateCanSwitch(callid, true);
      throw error;
    }
  }

  private findCallToSwitchTo(
    calls: readonly WebphoneCall[],
    activeCall: WebphoneCall,
  ): WebphoneCall | undefined {
    const relatedCallid = activeCall.consultativeReferenceId ?? activeCall.parentReferenceId;
    if (relatedCallid) return this.webphoneCallQuery.getEntity(relatedCallid);
    const activeIndex = calls.indexOf(activeCall);
    return calls[activeIndex - 1] ?? calls[activeIndex + 1];
  }

  /** Continues an existing call in a new SIP session. */
  private moveCallToSession(guid: string | null, session: SipSession): void {
    const call = this.webphoneCallQuery.getCall(guid);
    if (!call) return;
    this.webphoneCallStateService.updateCallid(call.callid, session.id, session);
    if (call.isMuted) session.mute();
  }

  private async answerRingingCall(callid: string, isStillWanted = () => true): Promise<void> {
    if (!this.webphoneStateQuery.isConnected) throw new WebphoneUninitializedError();
    const call = this.webphoneCallQuery.getCall(callid);
    if (!call || !(isIncomingCall(call) || isCampaignCall(call))) {
      throw new WebphoneCallNotFoundError('Call is not incoming');
    }
    const mayAnswer = () => call.session.isRinging && isStillWanted();
    if (!mayAnswer()) return;
    const audio = await this.audioHelper.createAudioController({ callid, createMediaStream: true });
    const mediaStream = getMicrophoneStream(audio);
    if (!mayAnswer()) return releaseMediaStream(mediaStream); // The call ended or the user is busy
    if (isCampaignCall(call)) {
      this.webphoneCallStateService.updateCampaignStatus(callid, 'accepted');
    }
    this.webphoneCallStateService.updateMediaStream(callid, mediaStream);
    call.session.answer(mediaStream);
  }

  private removeCall(call: WebphoneCall): void {
    const { webphoneCallQuery: query, webphoneCallStateService: stateService } = this;
    const isActive = query.getActiveId() === call.callid;
    const consultation = query.getEntity(call.consultativeReferenceId ?? '');
    const mainCall = query.getEntity(call.parentReferenceId ?? '');
    if (consultation) {
      logRemoval(call, 'mainCall', isActive);
      if (isActive) this.changeActiveCall(consultation.callid);
      stateService.removeCall(call.callid);
      // The main call has ended, but the consultation continues in its session. So the consultation
      // gets the id of the main call.
      const sharedSessionId = call.callid;
      stateService.updateCallid(consultation.callid, sharedSessionId);
      stateService.updateParentReference(sharedSessionId, null);
    } else if (mainCall) {
      logRemoval(call, 'consultation', isActive);
      if (isActive) this.changeActiveCall(mainCall.callid);
      stateService.updateConsultativeReference(mainCall.callid, null);
      stateService.removeCall(call.callid);
    } else {
      logRemoval(call, 'otherCall', isActive);
      const remainingCalls = query.getAll({ filterBy: ({ callid }) => callid !== call.callid });
      if (isActive) this.changeActiveCall(findNextActiveCall(remainingCalls)?.callid ?? null);
      stateService.removeCall(call.callid);
    }
  }
}

/** The number in the log shows which kind of call was removed, and whether it was active. */
const removalLogNumbers = {
  mainCall: { active: 1, inactive: 5 },
  consultation: { active: 2, inactive: 6 },
  otherCall: { active: 4, inactive: 7 },
};

function logRemoval(
  call: WebphoneCall,
  kind: keyof typeof removalLogNumbers,
  isActive: boolean,
): void {
  const logNumber = removalLogNumbers[kind][isActive ? 'active' : 'inactive'];
  console.log(`[DisconnectCall #${logNumber}]:`, toLoggedCall(call));
}

function createSupervisionHeaders({ guid, supervisionMode, telNodeId }: CallOptions): string[] {
  if (!guid || !supervisionMode || !telNodeId) return [];
  return [`X-BV-CallMgmt: ${supervisionMode}=${guid};nodeId=${telNodeId}`];
}

const areRelated = (a: WebphoneCall, b: WebphoneCall): boolean =>
  a.parentReferenceId === b.callid || a.consultativeReferenceId === b.callid;

function getMicrophoneStream({ mediaStream }: CallAudio): MediaStream {
  if (!mediaStream) throw new DOMException('MediaStream is not created');
  return mediaStream;
}
