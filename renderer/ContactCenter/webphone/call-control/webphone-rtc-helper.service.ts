import { inject, Service } from '@angular/core';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { filter, firstValueFrom, ignoreElements, endWith, takeUntil } from 'rxjs';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';
import type { SessionCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneStateQuery } from '../state/webphone-state.query';
import { WebphoneStateService } from '../state/webphone-state.service';
import { maxAnswerMs, type SipSession } from '../sip/sip.model';
import { WrapUpMessages } from './wrap-up-messages';

/**
 * If the connection check is late by more than this, the computer was probably asleep, and the
 * registration may have expired.
 */
const maxDelayMs = 60_000;

/** Checks the connection to the platform, and plays the incoming audio of calls. */
@Service()
export class WebphoneRtcHelperService {
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly webphoneStateQuery = inject(WebphoneStateQuery);
  private readonly webphoneStateService = inject(WebphoneStateService);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallStateService = inject(WebphoneCallStateService);
  private readonly wrapUpMessages = inject(WrapUpMessages);

  startTimers(): void {
    const periodMs = this.webphoneStateQuery.wsConnectionTimeoutSec * 1000;
    let lastCheckTime = Date.now();
    const checkConnection = () => {
      const msSinceLastCheck = Date.now() - lastCheckTime;
      lastCheckTime = Date.now();
      const delayMs = msSinceLastCheck - periodMs;
      const wasComputerAsleep = delayMs > maxDelayMs;
      if (wasComputerAsleep) this.webphoneStateQuery.userAgent?.renewRegistration();
      const isConnected = this.wsConnectionCheck();
      if (isConnected) this.wrapUpMessages.sendUnsentMessages();
    };
    this.webphoneStateService.updateCheckTimer(setInterval(checkConnection, periodMs));
  }

  stopTimers(): void {
    this.webphoneStateService.updateCheckTimer(null);
  }

  /** Sends a ping, because a broken connection can look open until a request goes unanswered. */
  wsConnectionCheck(): boolean {
    const { userAgent, webRtcProxy } = this.webphoneStateQuery;
    if (!userAgent?.isConnected) {
      this.stopTimers();
      return false;
    }
    const { webPhoneSettings } = this.configStateQuery.getValue();
    const telephonyId = webPhoneSettings?.connectionConfig.telephonyId;
    try {
      userAgent.sendMessage(`sip:ping@${webRtcProxy}`, '', {
        headers: [`X-BV-tid: ${telephonyId}`],
        maxWaitMs: maxAnswerMs,
        onFailed: ({ status }) => {
          // An error response means that the platform has restarted and lost the registration.
          const hasErrorResponse = status !== null;
          if (hasErrorResponse) userAgent.renewRegistration();
        },
      });
      return true;
    } catch (error) {
      console.warn('[WebRTC]: The connection could not be checked', error);
      return false;
    }
  }

  /**
   * Plays the other side's audio as soon as it starts. Call this method as soon as the connection
   * exists, because audio that has already started isn't detected.
   */
  setRtcSession(connection: RTCPeerConnection, session: SipSession): void {
    connection.ontrack = ({ streams: [stream] }) => {
      if (stream) void this.playRemote(stream, connection, session);
    };
  }

  /** Resolves with the call once it is in the store, or with null if the session ends first. */
  async waitForCall(session: SipSession): Promise<SessionCall | null> {
    const sessionEnded$ = session.events$.pipe(ignoreElements(), endWith(true));
    const storedCall$ = this.webphoneCallQuery
      .selectCall(session.id)
      .pipe(filter((call) => call !== null));
    return firstValueFrom(storedCall$.pipe(takeUntil(sessionEnded$)), { defaultValue: null });
  }

  private async playRemote(
    stream: MediaStream,
    connection: RTCPeerConnection,
    session: SipSession,
  ): Promise<void> {
    const call = await this.waitForCall(session);
    if (!call) return;
    const { audioElement, callid } = call;
    if (audioElement.srcObject !== stream) {
      audioElement.srcObject = stream;
      await audioElement
        .play()
        .catch((error: unknown) => console.warn('[WebRTC] Playback has not started:', error));
    }
    this.storeToneSender(callid, connection);
  }

  private storeToneSender(callid: string, connection: RTCPeerConnection): void {
    const sender = connection.getSenders().find(({ track }) => track?.kind === 'audio');
    if (!sender) console.log('[WebRTC] DTMF setup failed: No audio sender');
    else if (!sender.dtmf) console.log('[WebRTC] DTMF setup failed: Audio sender is not capable');
    else this.webphoneCallStateService.updateDtmf(callid, sender.dtmf);
  }
}
