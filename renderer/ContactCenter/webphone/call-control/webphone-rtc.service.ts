/*
 * Connects a SIP user agent to the softphone's state. `setupUserAgent` creates and stores the
 * agent, whose connection and registration events then drive the connection timers, the banner and
 * the sending of wrap-up messages. Each session it reports gets its own queue, which handles the
 * session's events one by one against the call in the store, from its arrival to its end. The user
 * agent and the calls live in shared stores, so the handlers read them afresh when an event
 * arrives.
 */
import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { IPC_PLATFORM, isDesktopPlatform } from '@core/platform/window';
import { transaction } from '@core/store/transaction';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { concat, concatMap, of } from 'rxjs';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';
import { WebphoneEventHandlerService } from './webphone-event-handler.service';
import { mapIdleReason } from '../calls/call-builders.model';
import { parseCallInfoHeader, parseCallInfoMessage } from '../calls/call-message.model';
import {
  getSupervisionModeChange,
  isCampaignCall,
  isIncomingCall,
  isOutgoingCall,
  wasAnswered,
} from '../calls/call-rules.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneError } from '../state/webphone-error.model';
import { WebphoneSignalStore } from '../state/webphone-signal.store';
import { WebphoneStateQuery } from '../state/webphone-state.query';
import { WebphoneStateService } from '../state/webphone-state.service';
import {
  isPlatformRefusal,
  type SipHeaders,
  type SipSession,
  type SipSessionEvent,
  type SipUserAgent,
  type SipUserAgentEvent,
} from '../sip/sip.model';
import { WebphoneDebugService } from '../sip/webphone-debug.service';
import { WebphoneRtcHelperService } from './webphone-rtc-helper.service';
import { WebphoneUnloadService } from './webphone-unload.service';
import { WrapUpMessages } from './wrap-up-messages';

type SessionEnd = SipSessionEvent & { type: 'ended' };

/** Creates the SIP user agent, and updates the softphone's calls when it emits events. */
@Service()
export class WebphoneRtcService {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly ipcPlatform = inject(IPC_PLATFORM);
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  private readonly webphoneStateService = inject(WebphoneStateService);
  private readonly webphoneSignalStore = inject(WebphoneSignalStore);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallStateService = inject(WebphoneCallStateService);
  private readonly wrapUpMessages = inject(WrapUpMessages);
  private readonly webphoneEventHandlerService = inject(WebphoneEventHandlerService);
  private readonly helper = inject(WebphoneRtcHelperService);
  private readonly toast = inject(ToastNotificationsService);

  constructor() {
    inject(WebphoneDebugService).init();
    inject(WebphoneUnloadService).init();
  }

  /** Creates the SIP user agent. Resolves with false if a user agent is already running. */
  async setupUserAgent(): Promise<SipUserAgent | false> {
    // A stored user agent that is no longer alive doesn't count, so calling this again after a
    // stop creates a new one.
    if (this.webphoneStateQuery.userAgent?.isAlive) return false;
    // The SIP library's wrapper is loaded only when needed, in parallel with the settings. If any
    // of the three fails, the method rejects before a user agent is created or stored.
    const [{ webRtcProxies, telephonyId }, { sipAuthUser, sipAuthPwd }, { JsSipUserAgent }] =
      await Promise.all([
        this.configStateQuery.getWebphoneConnectionConfig(),
        this.configStateQuery.getWebphoneLineConfig(),
        import('../sip/jssip-user-agent'),
      ]);
    const [firstProxy] = webRtcProxies;
    if (firstProxy) this.webphoneStateService.updateProxy(firstProxy);
    const userAgent = new JsSipUserAgent({
      proxies: webRtcProxies,
      user: sipAuthUser,
      password: sipAuthPwd,
      userAgent: this.generateUserAgent(),
      registerHeaders: [`X-BV-tid: ${telephonyId}`],
      registerExpiresSec: this.webphoneStateQuery.registerExpiresSec,
      noAnswerTimeoutSec: this.webphoneStateQuery.noAnswerTimeout,
      maxRecoveryIntervalSec: this.webphoneStateQuery.connectionRecoveryIntervalSec,
    });
    // Store the user agent before subscribing, because `onUserAgentEvent` drops events from any
    // agent that isn't the stored one.
    this.webphoneStateService.updateUserAgent(userAgent);
    userAgent.events$.subscribe((event) => this.onUserAgentEvent(userAgent, event));
    return userAgent;
  }

  generateUserAgent(): string {
    return `${isDesktopPlatform(this.ipcPlatform) ? 'BV_DESK' : 'BV_WP'} (Outcamp)`;
  }

  private onUserAgentEvent(userAgent: SipUserAgent, event: SipUserAgentEvent): void {
    // A late event from an old user agent, such as `disconnected`, would otherwise stop the timers
    // and open the banner although the new agent is connected.
    const wasReplaced = userAgent !== this.webphoneStateQuery.userAgent;
    if (wasReplaced) return;
    switch (event.type) {
      case 'connected':
        console.log('[WebRTC]: Connected');
        this.webphoneSignalStore.setConnected(true);
        this.helper.startTimers();
        this.closeConnectionBanner();
        return;
      case 'registered':
        console.log('[WebRTC]: Registered');
        this.webphoneSignalStore.setRegistered(true);
        // Needed here as well as on `connected`, because a refused registration opens the banner
        // while the connection stays up, so no new `connected` event has to follow.
        this.closeConnectionBanner();
        // Sends them right away instead of waiting for the next connection check.
        this.wrapUpMessages.sendUnsentMessages();
        return;
      case 'unregistered':
        console.log('[WebRTC]: Unregistered');
        this.webphoneSignalStore.setRegistered(false);
        return;
      case 'registrationRefused':
        console.log('[WebRTC]: Registration failed', event.status);
        this.openConnectionBanner(); // Calls can't come in without a registration
        // After a refusal that isn't final, the user agent keeps running and can still report
        // `registered`, which closes the banner.
        if (event.isFinal) userAgent.stop();
        return;
      case 'disconnected':
        console.log('[WebRTC]: RTC session disconnected');
        this.helper.stopTimers();
        this.webphoneSignalStore.setConnected(false);
        this.clearTransferStates();
        this.openConnectionBanner();
        return;
      case 'session':
        this.userAgentNewRtcSession(event.session, event.request);
    }
  }

  /**
   * Marks all transfers as finished, because the platform can't report a failed transfer without a
   * connection.
   */
  private clearTransferStates(): void {
    for (const { callid } of this.webphoneCallQuery.getAll()) {
      this.webphoneCallStateService.updateTransferring(callid, false);
    }
  }

  private openConnectionBanner(): void {
    this.webphoneStateService.updateCustomError({
      type: WebphoneError.Connection,
      duration: 'permanently',
    });
  }

  private closeConnectionBanner(): void {
    const { customError } = this.webphoneStateQuery.getValue();
    // Leaves errors of other types in place, because a restored connection doesn't resolve them.
    if (customError?.type === WebphoneError.Connection) {
      this.webphoneStateService.updateCustomError(null);
    }
  }

  /** Handles a session's events in order, once its call is in the store. */
  private userAgentNewRtcSession(session: SipSession, request: SipHeaders): void {
    // Handle new peer connections and re-INVITE requests immediately instead of in the queue below,
    // because the SIP library doesn't wait for the queue.
    if (session.connection) this.helper.setRtcSession(session.connection, session);
    session.events$.subscribe((event) => {
      if (event.type === 'peerConnection') {
        this.helper.setRtcSession(event.connection, session);
      } else if (event.type === 'reinvite') {
        console.log('[WebRTC]: Reivinte ignored');
        event.reject(); // Not needed, because calls are held and switched with INFO commands
      }
    });
    // `concatMap` starts an event only when the previous one is finished, so `accepted` or `info`
    // events that arrive while the call is still being stored wait their turn. If the session ends
    // during that wait, `waitForCall` gives null once `events$` completes, and the queue moves on
    // to the `ended` event.
    const events$ = concat(of({ type: 'new' } as const), session.events$);
    events$
      .pipe(concatMap((event) => this.handleSessionEvent(session, request, event)))
      .subscribe();
  }

  /**
   * Handles one queued event and logs thrown errors. The `return await` matters: without it, a
   * rejection would bypass the `catch` and end the session's queue.
   */
  private async handleSessionEvent(
    session: SipSession,
    request: SipHeaders,
    event: SipSessionEvent | { type: 'new' },
  ): Promise<void> {
    const callid = session.id;
    try {
      switch (event.type) {
        case 'new':
          return await this.handleNewSession(session, request);
        case 'accepted':
          return this.webphoneEventHandlerService.onCallConnected(callid);
        case 'info':
          // INFO messages sent from this side are reported too, but only the platform's carry call
          // information.
          if (event.originator !== 'remote') return;
          return await this.webphoneEventHandlerService.infoHandler(
            parseCallInfoMessage(event.body, callid),
          );
        case 'ended':
          // Must run before `finishCall`, because it judges the call by its state before the end
          // is recorded.
          if (this.isRefused(callid, event)) this.toast.openDefaultError();
          return await this.finishCall(callid, event);
        case 'reinvite':
        case 'peerConnection':
          return; // Already handled in `userAgentNewRtcSession`
      }
    } catch (error) {
      // Only log the error, so that later events are still handled, especially the end of the call.
      console.error(`[WebphoneRtcService.${event.type}]:`, callid, error);
    }
  }

  /**
   * Only incoming calls are added to the store here. For an outgoing session, the method waits
   * until its call has been stored elsewhere.
   */
  private async handleNewSession(session: SipSession, request: SipHeaders): Promise<void> {
    if (session.direction === 'incoming') {
      const cdata = parseCallInfoHeader(request);
      await this.webphoneCallStateService.addCall({ type: 'session', details: { session, cdata } });
    }
    const call = await this.helper.waitForCall(session);
    // The session ended before its call was stored. The error is logged by `handleSessionEvent`,
    // and none of the notifications below are sent.
    if (!call) {
      throw new Error(
        `[WebphoneRtcService.UserAgentNewRtcSession]: Call ${session.id} is not found`,
      );
    }
    if (isOutgoingCall(call)) this.webphoneEventHandlerService.onCallOutgoing(call.callid);
    if (isCampaignCall(call)) this.webphoneEventHandlerService.onCallCampaign(call.callid);
    if (isIncomingCall(call)) this.webphoneEventHandlerService.onCallIncoming(call.callid);
  }

  /**
   * Whether the platform refused the call. Some refused supervision calls look accepted but end
   * immediately, for example if the supervised call is on hold.
   */
  private isRefused(callid: string, { status, originator }: SessionEnd): boolean {
    if (isPlatformRefusal(status)) return true;
    const call = this.webphoneCallQuery.getEntity(callid);
    const isSupervision = !!call?.supervision.command && isOutgoingCall(call);
    const wasEndedByPlatform = originator === 'remote';
    // A supervision call that the user ends, or one that is no longer in the store, doesn't count
    // as refused.
    if (!isSupervision || !wasEndedByPlatform) return false;
    // An answered call whose mode change is still `dialling` hasn't begun, so if the platform ends
    // it, it counts as refused. The same goes for a call that was never answered.
    const hasSupervisionBegun = wasAnswered(call) && getSupervisionModeChange(call) !== 'dialling';
    return !hasSupervisionBegun;
  }

  /**
   * Records why and when the call ended, then passes it to `onCallIdle`. The busy banner comes
   * first, so it appears even if the call is no longer in the store.
   */
  private async finishCall(callid: string, event: SessionEnd): Promise<void> {
    const { originator, message, cause } = event;
    const hasOtherSideHungUp = originator === 'remote' && message?.method === 'BYE';
    const reason = hasOtherSideHungUp ? message.getHeader('Reason') : undefined;
    // Matches the start only, so `SIP ;cause=486 ;text="Busy Here"` counts as busy. SIP status 486
    // means that the called side is busy.
    const isLineBusy = reason?.startsWith('SIP ;cause=486');
    if (isLineBusy) this.webphoneEventHandlerService.showBanner(WebphoneError.LineBusy);
    const call = this.webphoneCallQuery.getEntity(callid);
    if (!call) {
      console.warn('[RtcSessionFailed]: Call not found', callid);
      return;
    }
    // When the supervision mode change is `ending`, this session's end isn't the end of the call,
    // so no idle date or reason is recorded.
    const willDialAgain = getSupervisionModeChange(call) === 'ending';
    if (!willDialAgain) {
      transaction(() => {
        this.webphoneCallStateService.updateIdleDate(callid);
        const idleReason = { name: mapIdleReason(cause), origin: originator };
        this.webphoneCallStateService.updateIdleReason(callid, idleReason);
      });
    }
    // Runs in both cases, and after the updates above, so that it finds the idle date and reason
    // already set.
    await this.webphoneEventHandlerService.onCallIdle(callid);
  }
}
