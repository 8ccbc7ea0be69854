/*
 * Translates what SIP sessions and the platform report into changes to the stored calls. The
 * `onCall...` methods follow a call from ringing to its end, while `infoHandler` receives the
 * platform's messages and passes each one on as an error, an event or a state. State messages
 * first store the call data, then the control flags, then the state itself, and finally the change
 * reason and the people on the call. A main call and its consultation are separate entries that
 * refer to each other, so much of the code keeps their hold flags, their active status and their
 * removal in step. Slow lookups mostly run in the background, so that they don't delay these
 * updates.
 */
import { inject, Service } from '@angular/core';
import { WINDOW } from '@core/platform/window';
import { transaction } from '@core/store/transaction';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { toLoggedError } from '@core/http/logged-error.model';
import { CampaignsLoader } from '@data/campaigns/campaigns-loader';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { UsersQuery } from '@data/users/users.query';
import { firstValueFrom } from 'rxjs';
import { WebphoneRtcAudioService } from '../audio/webphone-rtc-audio.service';
import { toLoggedCall, toLoggedReason } from '../calls/call-log.model';
import {
  type CallData,
  type CallEventInfo,
  type CallInfoMessage,
  type CallStateInfo,
  isFailureMessage,
} from '../calls/call-message.model';
import {
  getSupervisionModeChange,
  isCampaignCall,
  isEchoCall,
  isIncomingCall,
  isOutgoingCall,
  isWrapUpRequired,
  wasAnswered,
  WebphoneSupervisionCallUtils,
} from '../calls/call-rules.model';
import { PartyHelper } from '../calls/party-helper';
import { getPartyNameOrNumber } from '../calls/party-name.model';
import type { WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneError } from '../state/webphone-error.model';
import { WebphoneStateService } from '../state/webphone-state.service';
import { AutoAnswer } from './auto-answer';
import { CallAnnouncer } from './call-announcer';
import { CommandSender } from './command-sender';
import { WebphoneBrowserNotificationService } from './webphone-browser-notification.service';
import { WebphoneCallMethodsService } from './webphone-call-methods.service';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';
import { WebphoneCampaignService } from './webphone-campaign.service';

const bannerMs = 5000;
/** How long a call stays visible after a supervisor has taken it over. */
const interceptionNoticeMs = 2000;

/** Updates the calls when the platform or a SIP session reports an event. */
@Service()
export class WebphoneEventHandlerService {
  private readonly window = inject(WINDOW);
  private readonly usersQuery = inject(UsersQuery);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly campaignsLoader = inject(CampaignsLoader);
  private readonly partyHelper = inject(PartyHelper);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallStateService = inject(WebphoneCallStateService);
  private readonly webphoneCallMethodsService = inject(WebphoneCallMethodsService);
  private readonly webphoneCampaignService = inject(WebphoneCampaignService);
  private readonly webphoneStateService = inject(WebphoneStateService);
  private readonly webphoneRtcAudioService = inject(WebphoneRtcAudioService);
  private readonly toast = inject(ToastNotificationsService);
  private readonly notifications = inject(WebphoneBrowserNotificationService);
  private readonly callAnnouncer = inject(CallAnnouncer);
  private readonly commandSender = inject(CommandSender);
  private readonly autoAnswer = inject(AutoAnswer);

  onCallIncoming(callid: string): void {
    console.log('[OnCallIncoming]:', callid);
    // Only changes which call is active in the store. It doesn't put a call that the user is
    // already talking on on hold.
    this.webphoneCallMethodsService.changeActiveCall(callid);
    if (!this.window.document.hasFocus()) void this.notifications.incoming(callid);
    void this.callAnnouncer.announce(callid);
  }

  onCallOutgoing(callid: string): void {
    console.log('[OnCallOutgoing]:', callid);
    this.webphoneCallMethodsService.changeActiveCall(callid);
  }

  onCallCampaign(callid: string): void {
    console.log('[OnCallCampaign]:', callid);
    this.webphoneCallMethodsService.changeActiveCall(callid);
    if (!this.window.document.hasFocus()) void this.notifications.campaign(callid);
    void this.callAnnouncer.announce(callid);
    const call = this.findOrLog(callid, 'OnCallCampaign');
    if (!call) return;
    // Runs in the background, so the automatic answer below doesn't wait for the reload.
    void this.refreshCampaign(call);
    // Compares with null, because 0 is a valid delay. With 0, `answerAfter` is still called, and
    // only null leaves the call to the user.
    if (call.autoAnswerSecs !== null) this.autoAnswer.answerAfter(call.autoAnswerSecs, callid);
  }

  onCallConnected(callid: string): void {
    console.log('[OnCallConnected]:', callid);
    const call = this.findOrLog(callid, 'OnCallConnected');
    if (!call) return;
    this.webphoneRtcAudioService.applyVolumes(call);
    // Evaluated before `connect` runs below. An internal call that already counts as answered
    // keeps its first connection date.
    const isNewInternalCall = call.detailsType === 'internal' && !wasAnswered(call);
    // The platform accepts an outgoing call to a client before the client has picked up, and
    // reports the real connection later.
    const hasOtherSidePickedUp =
      isNewInternalCall || isEchoCall(call) || isIncomingCall(call) || isCampaignCall(call);
    if (hasOtherSidePickedUp) this.webphoneCallMethodsService.connect(callid);
    // Show the answered call, because the user may have switched to another call while it was
    // ringing.
    const wasAnsweredByUser = !isOutgoingCall(call);
    // An outgoing call became active when it started. Activating it again here would pull the user
    // away from a call they have switched to since.
    if (wasAnsweredByUser) this.webphoneCallMethodsService.changeActiveCall(callid);
    // The call no longer rings, so a notification that is still open would be misleading. Does
    // nothing if none was shown.
    this.notifications.close(callid);
  }

  /**
   * Decides what happens to an ended call. The first match wins: a campaign call that needs
   * wrap-up stays in the store, a supervision call that changes mode is redialled, an intercepted
   * call stays for 2000 ms, and others are removed at once.
   */
  async onCallIdle(callid: string): Promise<void> {
    console.log('[OnCallIdle]:', callid);
    const call = this.findOrLog(callid, 'OnCallIdle');
    if (!call) return;
    this.notifications.close(callid);
    // Must come before the call itself is removed. If the consultation were still stored then,
    // `removeCall` would treat it as continuing and give it the id of the ended call.
    this.dropConsultation(call);
    if (isWrapUpRequired(call)) return this.webphoneCampaignService.startWrapUp(call);
    const hasEndedToChangeMode = getSupervisionModeChange(call) === 'ending';
    // The call isn't removed here, because the new SIP session takes over the existing entry.
    if (hasEndedToChangeMode) return this.dialAgain(call);
    if (WebphoneSupervisionCallUtils.isCallIntercepted(call)) {
      this.webphoneCallMethodsService.disconnect(callid, interceptionNoticeMs);
    } else {
      this.webphoneCallMethodsService.disconnect(callid);
    }
  }

  showBanner(type: WebphoneError): void {
    this.webphoneStateService.updateCustomError({ type, duration: bannerMs });
  }

  /**
   * Handles one platform message. An error report takes precedence over an event, and a message
   * with neither is treated as call data and state.
   */
  async infoHandler(message: CallInfoMessage): Promise<void> {
    this.commandSender.markCommandReported(message.callid);
    // Read this before the flag is reset below. `eventData` needs the old value to tell a failed
    // transfer from another failed command.
    const wasTransferring = !!this.webphoneCallQuery.getEntity(message.callid)?.isTransferring;
    // After a failed transfer, the user may try again.
    if (isFailureMessage(message)) {
      this.webphoneCallStateService.updateTransferring(message.callid, false);
    }
    if (message.cfreport) this.errorData(message);
    else if (message.cevent) {
      await this.eventData(message, message.cevent, { wasTransferring });
    }
    // In a transaction, subscribers are notified only once for all changes up to the first `await`.
    else await transaction(() => this.infoData(message));
  }

  /**
   * Logs every reported error, but shows a banner for just one reason.
   */
  errorData({ callid, cfreport }: CallInfoMessage): void {
    console.error('[OnInfoHandlerError]:', callid, cfreport?.reason);
    if (cfreport?.reason === 'YouAreBusy') this.showBanner(WebphoneError.WebphoneBusy);
  }

  /**
   * Handles a single event. Unless a case returns early, the people on the call are refreshed at
   * the end.
   */
  async eventData(
    message: CallInfoMessage,
    event: CallEventInfo,
    { wasTransferring }: { wasTransferring: boolean },
  ): Promise<void> {
    const { callid } = message;
    const tag = `OnInfoHandlerEvent.${event.event_name}`;
    const call = this.findOrLog(callid, tag);
    if (!call) return;
    console.log(`[${tag}]:`, toLoggedCall(call), toLoggedReason(message));
    // An event that doesn't mention the flag switches consultations off, because a missing value
    // counts as false.
    this.webphoneCallStateService.updateConsultativeCallEnabled(
      callid,
      event.consultant_call_enabled ?? false,
    );
    switch (event.event_name) {
      case 'MainCallPartiesChanged':
      case 'CallerChanged':
        // Calls `syncParties` even if the list is empty, which `refreshParties` would skip. The
        // `return` keeps the same list from being processed twice.
        void this.webphoneCallMethodsService.syncParties(callid, event.parties);
        return;
      case 'ControlEnabled':
      case 'ControlDisabled':
        this.webphoneCallStateService.updateCallControlEnabled(
          callid,
          event.event_name === 'ControlEnabled',
        );
        break;
      case 'CommandFailed':
        // The failed command may have been meant for the consultation, which uses the same session.
        for (const id of [callid, call.consultativeReferenceId]) {
          if (!id) continue;
          // `changeHold` blocks switching before it sends its command and lifts the block itself
          // only if sending fails. If the platform rejects the command later, the block has to be
          // lifted here.
          this.webphoneCallStateService.updateCanSwitch(id, true);
          // The call goes on, so a reason for ending it no longer applies. If it stayed,
          // `showDeclinedConsultation` would later mistake a declined consultation for one that
          // the agent cancelled.
          this.webphoneCallStateService.updateIdleReason(id, null);
        }
        // For example because the colleague is busy or has declined the transferred call
        if (wasTransferring) this.toast.openError('The call could not be transferred.');
        else this.toast.openDefaultError();
        break;
      case 'NumberUnreachable':
        this.showBanner(WebphoneError.NumberUnreachable);
        break;
      case 'ConsultantDisconnected':
        // Must run before the consultation is dropped, because it reads the consultation from the
        // store.
        this.showDeclinedConsultation(call);
        this.dropConsultation(call);
        break;
      case 'MainCallDisconnected':
        // The consultation replaces its ended main call, unless the agent still has to choose an
        // outcome for the main call.
        if (isWrapUpRequired(call)) this.dropConsultation(call);
        else if (call.consultativeReferenceId) this.webphoneCallMethodsService.disconnect(callid);
        break;
      case 'Terminated':
        await this.storeInterceptor(callid, event);
        break;
      case 'AddedToMainCall':
      // These events need no handling of their own, but their party lists are still applied below.
      case 'DialFailed':
        break;
    }
    // After `MainCallDisconnected`, this id may already belong to the consultation that took over,
    // so the parties are then stored on that call.
    this.refreshParties(callid, event);
  }

  /**
   * Applies call data and state, either of which may be missing from the message.
   */
  async infoData(message: CallInfoMessage): Promise<void> {
    const { callid, cdata, cstate } = message;
    // Comes before the lookup below, so that the call is read with its campaign, origin and guid
    // already updated.
    if (cdata) this.applyCallData(callid, cdata);
    const tag = `OnInfoHandler.${cstate?.state_name}`;
    const call = this.findOrLog(callid, tag);
    if (!call) return;
    console.log(`[${tag}]:`, toLoggedCall(call), toLoggedReason(message));
    // A message with call data alone is complete at this point.
    if (!cstate) return;
    // The flags are stored even if the state itself turns out to be ignored below.
    this.applyControlFlags(call, cstate);
    const stateResult = await this.applyState(call, cstate, cdata);
    // Also skips the change reason and the party list of the message.
    if (stateResult === 'ignored') return;
    this.applyStateChangeReason(callid, cstate);
    this.refreshParties(callid, cstate);
  }

  /**
   * Two ids meet here: `callid` is the key of the call in the store, while the `callid` inside the
   * call data is stored as the call's guid. Supervision and campaign details are written only if
   * the message contains them.
   */
  private applyCallData(callid: string, { details, origin, callid: guid }: CallData): void {
    if (details.crole) this.webphoneCallStateService.updateSuperviseCommand(callid, details.crole);
    if (details.campid) this.webphoneCallStateService.updateCallToCampaign(callid, details);
    // Call data can arrive more than once, so the lookup is skipped once the other party is known.
    const isPartyKnown = !!this.webphoneCallQuery.getEntity(callid)?.startedParty;
    if (details.client && !isPartyKnown) void this.findStartedParty(callid, details.client);
    this.webphoneCallStateService.updateOrigin(callid, origin);
    this.webphoneCallStateService.updateGuid(callid, guid);
  }

  /**
   * Looks up the other party by number. If that fails, the error is logged and the call continues
   * without a `startedParty`, in which case `incoming` shows no notification for it.
   */
  private async findStartedParty(callid: string, number: string): Promise<void> {
    try {
      const party = await this.partyHelper.resolveBaseCallParty({ number, validated: false });
      this.webphoneCallStateService.updateStartedParty(callid, party);
    } catch (error) {
      console.error("[WebphoneEventHandlerService.InfoData]: Can't resolve startedParty", error);
    }
  }

  private applyControlFlags(call: WebphoneCall, state: CallStateInfo): void {
    const { callid } = call;
    this.webphoneCallStateService.updateCallControlEnabled(callid, state.ctrl_enabled);
    this.webphoneCallStateService.updateConsultativeCallEnabled(
      callid,
      state.consultant_call_enabled,
    );
    if (isCampaignCall(call)) {
      // A missing value counts as "not required". Calls outside campaigns keep their stored value.
      this.webphoneCallStateService.updateWrapUpRequired(callid, state.wrap_up_required ?? false);
    }
  }

  /**
   * Updates the call to the state that the platform reports. Returns "ignored" if the caller must
   * skip the rest of the message.
   */
  private async applyState(
    call: WebphoneCall,
    { state_name, state_info }: CallStateInfo,
    cdata: CallData | undefined,
  ): Promise<'ignored' | void> {
    const { callid, isCallControlEnabled, consultativeReferenceId } = call;
    switch (state_name) {
      case 'MainCallActive':
      case 'MainCallOnHold':
        // In these two states the main call stands alone, so a consultation that is still stored
        // has ended.
        this.dropConsultation(call);
        this.webphoneCallStateService.updateHold(callid, state_name === 'MainCallOnHold');
        if (getSupervisionModeChange(call) === 'dialling') {
          // `dialAgain` set this flag. The redialled call has now reached the platform, so the
          // change of mode is complete.
          this.webphoneCallStateService.updateRetry(callid, false);
        }
        // Being on hold doesn't count as the first connection, and resuming an answered call must
        // not overwrite its connection date.
        if (state_name === 'MainCallActive' && !wasAnswered(call)) {
          this.webphoneCallMethodsService.connect(callid);
        }
        return;
      case 'MainCallActiveWithConsultant':
        // Without call control, this side doesn't follow switches between the two calls.
        if (!isCallControlEnabled) return 'ignored';
        // The main call is active again and the consultation is held.
        await this.switchTo(callid, consultativeReferenceId);
        return;
      case 'ConsultativeContactIsConnected':
        if (call.detailsType === 'consult' && !wasAnswered(call)) {
          this.webphoneCallMethodsService.connect(callid); // The user is the one being consulted
          // This user has no main call to hold, so the switching below doesn't apply.
          return 'ignored';
        }
        if (!isCallControlEnabled || !consultativeReferenceId) return 'ignored';
        // This state can follow a switch back to the consultation, so the date is set only if the
        // consultation wasn't answered before.
        this.connectIfUnanswered(consultativeReferenceId);
        // The reverse of the case above. With main call A and consultation B, this is `switchTo(B,
        // A)`: B becomes active and A is marked as held.
        await this.switchTo(consultativeReferenceId, callid);
        return;
      case 'AllOnHold':
        if (!isCallControlEnabled) return 'ignored';
        this.webphoneCallStateService.updateHold(callid, true);
        // Both calls are marked, because neither side is talking to the user now.
        if (consultativeReferenceId) {
          this.webphoneCallStateService.updateHold(consultativeReferenceId, true);
        }
        return;
      case 'DialingConsultativeContact':
        // The consultation is built from the call data of its main call, so it can't be added
        // without them.
        if (!isCallControlEnabled || !cdata) return 'ignored';
        await this.webphoneCallStateService.addCall({
          type: 'consultative',
          details: { parentReference: { callid, cdata, stateInfo: state_info } },
          setActiveCall: true,
        });
        return;
      case 'Menu1CallActivated':
      // Nothing changes on the call, but the result isn't "ignored", so the change reason and the
      // parties are still applied.
      case 'Menu2CallActivated':
      case 'OutgoingCallInProgress':
        return;
    }
  }

  /**
   * Two of the reasons only show a banner, while an interception is stored on the call itself.
   * Without a reason, nothing happens.
   */
  private applyStateChangeReason(callid: string, state: CallStateInfo): void {
    switch (state.state_change_reason_name) {
      case 'NumberUnreachable':
        return this.showBanner(WebphoneError.NumberUnreachable);
      case 'CallToSelf':
        return this.showBanner(WebphoneError.CallToSelf);
      case 'SupervisorIntercept':
        return this.webphoneCallStateService.updateSuperviseCommand(callid, 'Intercept');
      case undefined:
        return;
    }
  }

  /**
   * Updates the people on the call. Runs in the background, because looking them up can take a
   * while.
   */
  private refreshParties(callid: string, { parties }: CallStateInfo | CallEventInfo): void {
    // An empty list is skipped, so the people already stored on the call stay.
    if (parties.length > 0) void this.webphoneCallMethodsService.syncParties(callid, parties);
  }

  private connectIfUnanswered(callid: string): void {
    const call = this.webphoneCallQuery.getEntity(callid);
    if (call && !wasAnswered(call)) this.webphoneCallMethodsService.connect(callid);
  }

  /** Updates the calls after the platform has switched between a main call and its consultation. */
  private async switchTo(callid: string, heldCallid: string | null): Promise<void> {
    // May first hold an unrelated active call. If that fails, the error is only logged there, so
    // the hold flags below are still updated. If another call is waiting to be answered, that one
    // stays active, but the flags change all the same.
    await this.webphoneCallMethodsService.activateConnectedCall(callid);
    if (heldCallid) this.webphoneCallStateService.updateHold(heldCallid, true);
    this.webphoneCallStateService.updateHold(callid, false);
  }

  private dropConsultation({ consultativeReferenceId }: WebphoneCall): void {
    // Removes the consultation from the store immediately, because no delay is passed. Callers
    // rely on this when they go on to remove the main call.
    if (consultativeReferenceId) {
      this.webphoneCallMethodsService.disconnect(consultativeReferenceId);
    }
  }

  /** Tells the user that the consulted person declined. Otherwise the call would just disappear. */
  private showDeclinedConsultation({ consultativeReferenceId }: WebphoneCall): void {
    const consultation = this.webphoneCallQuery.getEntity(consultativeReferenceId ?? '');
    // Without a `startedParty` there is no name to show, and a consultation that was answered has
    // simply ended.
    if (!consultation?.startedParty || wasAnswered(consultation)) return;
    // An idle reason on an unanswered consultation means that this side ended it, so the user
    // needs no message.
    const wasCancelledByAgent = !!consultation.idleReason;
    if (wasCancelledByAgent) return;
    const name = getPartyNameOrNumber(consultation.startedParty);
    this.toast.openInfo(`${name} is busy or declined your call.`);
  }

  /**
   * Remembers which supervisor took over the call. Waits for the first result of the user lookup
   * and stores nothing if that is empty.
   */
  private async storeInterceptor(callid: string, event: CallEventInfo): Promise<void> {
    if (event.reason !== 'InterceptedBySv' || !event.interceptor_guid) return;
    const user = await firstValueFrom(this.usersQuery.selectEntity(event.interceptor_guid));
    if (user) this.webphoneCallStateService.updateSuperviseInterceptor(callid, user);
  }

  /** Reloads the campaign, because a colleague may have changed its time limits. */
  private async refreshCampaign({ campaign }: WebphoneCall): Promise<void> {
    const isLoaded = !!campaign && this.campaignsQuery.hasEntity(campaign.id);
    if (!isLoaded) return; // A campaign that hasn't loaded yet can't be outdated
    await this.campaignsLoader
      .refresh(campaign.id)
      .catch((error: unknown) =>
        console.warn('[OnCallCampaign]: The campaign is used as it was', toLoggedError(error)),
      );
  }

  /**
   * Redials a supervision call in its new mode. The existing microphone stream is passed on, so
   * that `call` moves the stored call, found by its guid, to the new session. Without a stream,
   * `call` opens the microphone again and adds a new call.
   */
  private async dialAgain(call: WebphoneCall): Promise<void> {
    const { callid, link, mediaStream, guid, telNodeId, supervision } = call;
    console.log('[Webphone]: %cRetry policy allwed, retrying', 'color: orange');
    // Set before dialling and cleared in `applyState` once the platform reports the main call as
    // active or on hold.
    this.webphoneCallStateService.updateRetry(callid, true);
    try {
      if (!link) {
        // Thrown inside the `try`, so that a missing link ends in the same cleanup as a failed
        // dial.
        throw new Error(`WebphoneEventHandlerService::onCallIdle: link for ${callid} not found`);
      }
      const supervisionMode = supervision.command;
      const options = { mediaStream, guid, telNodeId, supervisionMode };
      await this.webphoneCallMethodsService.call(link, options);
    } catch (error) {
      console.error('[OnCallIdle]:', error);
      // The redial failed, so the call has really ended. It gets its end date and is removed, and
      // the error isn't passed on to the caller.
      this.webphoneCallStateService.updateIdleDate(callid);
      this.webphoneCallMethodsService.disconnect(callid);
    }
  }

  /**
   * An event may name a call that isn't in the store, for example because it has just been
   * removed. That is logged rather than thrown, and callers stop when they get undefined.
   */
  private findOrLog(callid: string, tag: string): WebphoneCall | undefined {
    const call = this.webphoneCallQuery.getEntity(callid);
    if (!call) console.error(`[${tag}]: The call was not found`, callid);
    return call;
  }
}
