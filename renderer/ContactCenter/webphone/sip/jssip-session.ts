/*
 * Wraps one library call and turns its callbacks into a single event stream, which completes when
 * the call ends. INFO and INVITE requests within the call share one private method, which rejects
 * if the platform refuses or the connection fails, while the call goes on. Microphone changes wait
 * for each other, replace the audio track first and then renegotiate if the line is connected.
 */
import type { IncomingResponse } from 'jssip/lib/SIPMessage';
import type {
  EndEvent,
  IncomingInfoEvent,
  OutgoingInfoEvent,
  RTCSession,
} from 'jssip/lib/RTCSession';
import type { NameAddrHeader } from 'jssip/lib/NameAddrHeader';
import { Subject } from 'rxjs';
import {
  maxAnswerMs,
  type SipDirection,
  type SipIdentity,
  type SipSession,
  type SipSessionEvent,
} from './sip.model';

type RequestOptions = {
  extraHeaders?: string[];
  body?: string;
  eventHandlers?: {
    onSuccessResponse: (response: IncomingResponse) => void;
    onErrorResponse: (response: IncomingResponse) => void;
    onDialogError: (response: IncomingResponse) => void;
    onTransportError: () => void;
    onRequestTimeout: () => void;
  };
};

declare module 'jssip/lib/RTCSession' {
  // This method is missing in the library's types.
  interface RTCSession {
    sendRequest(method: string, options?: RequestOptions): void;
  }
}

/** Thrown when a request within a call is refused or can't be sent. The call itself continues. */
export class SipRequestError extends Error {
  override readonly name = 'SipRequestError';
}

/** The part of the user agent that sessions use. */
type Line = {
  isConnected(): boolean;
  /** Must be called when a request goes unanswered. */
  reconnect(): void;
};

const connectionErrorCause = 'Connection Error';
/**
 * Must match the library's own text, because the `end` handler compares the cause with it.
 */
const requestTimeoutCause = 'Request Timeout';

/**
 * A header may lack a display name or user part, which then becomes an empty string.
 */
const toIdentity = ({ display_name, uri }: NameAddrHeader): SipIdentity => ({
  displayName: display_name ?? '',
  user: uri.user ?? '',
});

export class JsSipSession implements SipSession {
  private readonly _events$ = new Subject<SipSessionEvent>();
  readonly events$ = this._events$.asObservable();
  /**
   * Settles when the latest microphone change is done. It never rejects, so a failed change
   * doesn't block the next one.
   */
  private lastMicrophoneChange: Promise<void> = Promise.resolve();
  /**
   * Remains false while an answer is still being prepared, so a connection lost at that moment
   * still ends the call.
   */
  private isAccepted = false;

  constructor(
    private readonly session: RTCSession,
    private readonly line: Line,
  ) {
    const end = ({ originator, cause, message }: EndEvent) => {
      // The message can be null or a request such as BYE, which has no status code. A call refused
      // with a 403 response gives 403.
      const status = message && 'status_code' in message ? message.status_code : null;
      this.end({ type: 'ended', originator, cause, message, status });
      // A request without an answer suggests a dead connection, so a new one is needed for later
      // calls too.
      if (cause === requestTimeoutCause) line.reconnect();
    };
    session.on('ended', end);
    session.on('failed', end);
    session.on('accepted', () => {
      this.isAccepted = true;
      this._events$.next({ type: 'accepted' });
    });
    session.on('newInfo', ({ originator, info }: IncomingInfoEvent | OutgoingInfoEvent) =>
      this._events$.next({ type: 'info', originator, body: info.body }),
    );
    // Events are delivered synchronously, so a subscriber can refuse before the library goes on to
    // accept the new offer.
    session.on('reinvite', ({ reject }) =>
      this._events$.next({ type: 'reinvite', reject: () => reject() }),
    );
    session.on('peerconnection', ({ peerconnection }) =>
      this._events$.next({ type: 'peerConnection', connection: peerconnection }),
    );
  }

  get id(): string {
    return this.session.id;
  }
  get direction(): SipDirection {
    return this.session.direction;
  }
  get localIdentity(): SipIdentity {
    return toIdentity(this.session.local_identity);
  }
  get remoteIdentity(): SipIdentity {
    return toIdentity(this.session.remote_identity);
  }
  get connection(): RTCPeerConnection | null {
    return this.session.connection ?? null;
  }
  get isMuted(): boolean {
    return this.session.isMuted().audio === true;
  }

  /**
   * The library also counts an unanswered outgoing call as in progress, so the direction has to be
   * checked too.
   */
  get isRinging(): boolean {
    return this.direction === 'incoming' && this.session.isInProgress();
  }
  get isEnded(): boolean {
    return this.session.isEnded();
  }

  answer(microphone: MediaStream): void {
    this.session.answer({ mediaStream: microphone });
  }

  terminate(status?: number): void {
    this.session.terminate(status === undefined ? {} : { status_code: status });
  }

  // Don't use the library's own `sendInfo`, because it ends the call if the request isn't answered.
  async sendInfo(contentType: string, body: string): Promise<void> {
    await this.request('INFO', [`Content-Type: ${contentType}`], body);
  }

  mute(): void {
    this.session.mute({ audio: true });
  }

  unmute(): void {
    this.session.unmute({ audio: true });
  }

  /**
   * Runs the changes one after another. If a second track arrives while the first is being
   * renegotiated, it waits until that has succeeded or failed, so their offers can't overlap.
   */
  changeMicrophone(track: MediaStreamTrack): Promise<void> {
    const change = this.lastMicrophoneChange.then(() => this.sendTrack(track));
    this.lastMicrophoneChange = change.catch(() => undefined); // The caller handles the error
    return change;
  }

  /** Ends an unanswered incoming call. Must be called when the connection is lost. */
  endIfUnanswered(): void {
    if (this.direction !== 'incoming' || this.isAccepted || this.isEnded) return;
    const cause = connectionErrorCause;
    // Reports the end before terminating. The stream is then complete, so whatever `terminate`
    // triggers is ignored and subscribers see only this cause.
    this.end({ type: 'ended', originator: 'system', cause, message: null, status: null });
    this.session.terminate();
  }

  /**
   * Completing the stream also makes the user agent forget the session, which affects whether a
   * refused registration is final.
   */
  private end(event: SipSessionEvent & { type: 'ended' }): void {
    this._events$.next(event);
    this._events$.complete();
  }

  private async sendTrack(track: MediaStreamTrack): Promise<void> {
    const { connection } = this;
    // A change may have waited in the queue until after the call ended, so this can't be checked
    // earlier.
    if (!connection || this.session.isEnded()) return;
    const applyLatestMute = () => {
      track.enabled = !this.isMuted;
    };
    applyLatestMute();
    // A sender without a track has no kind and is left out.
    const audioSenders = connection.getSenders().filter((sender) => sender.track?.kind === 'audio');
    await Promise.all(audioSenders.map((sender) => sender.replaceTrack(track)));
    applyLatestMute(); // The user may have muted the call while the tracks were being replaced
    // Without a connection the new track is already in place, so the change succeeds without an
    // offer that couldn't be sent.
    if (this.session.isEstablished() && this.line.isConnected()) await this.renegotiate(connection);
  }

  // Don't use the library's own `renegotiate`, because it ends the call if the platform refuses or
  // the connection is lost.
  private async renegotiate(connection: RTCPeerConnection): Promise<void> {
    // Without an argument, the browser creates the offer itself.
    await connection.setLocalDescription();
    const headers = [`Contact: ${this.session.contact}`, 'Content-Type: application/sdp'];
    try {
      const { body } = await this.request('INVITE', headers, connection.localDescription?.sdp);
      await connection.setRemoteDescription({ type: 'answer', sdp: body });
    } catch (error) {
      if (connection.signalingState === 'closed') return; // The call has ended
      // Withdraws the unanswered offer, so that the connection is stable again and the next change
      // can start from there.
      await connection.setLocalDescription({ type: 'rollback' });
      throw error;
    }
  }

  /**
   * Resolves with the platform's success response. Otherwise rejects with a `SipRequestError` that
   * names the method.
   */
  private async request(
    method: string,
    extraHeaders: string[],
    body = '',
  ): Promise<IncomingResponse> {
    const { session } = this;
    if (!session.isEstablished()) {
      throw new SipRequestError(`${method}: the call is not established`);
    }
    const { promise, resolve, reject } = Promise.withResolvers<IncomingResponse>();
    const rejectWithReason = (reason: string) =>
      reject(new SipRequestError(`${method}: ${reason}`));
    // A refused INFO gives, for example, "INFO: 403 Forbidden".
    const rejectWithResponse = ({ status_code, reason_phrase }: IncomingResponse) =>
      rejectWithReason(`${status_code} ${reason_phrase}`);
    const eventHandlers = {
      onSuccessResponse: (response: IncomingResponse) => {
        // SIP requires an ACK for a successful INVITE, or the other side keeps repeating its
        // response. INFO has no such step.
        if (method === 'INVITE') session.sendRequest('ACK');
        resolve(response);
      },
      onErrorResponse: rejectWithResponse,
      onDialogError: rejectWithResponse,
      onTransportError: () => rejectWithReason(connectionErrorCause),
      onRequestTimeout: () => rejectWithReason('no answer'),
    };
    session.sendRequest(method, { extraHeaders, body, eventHandlers });
    // If there is no answer in time, reconnect. This makes the library report a transport error.
    const waitTimer = setTimeout(() => this.line.reconnect(), maxAnswerMs);
    // Stops the timer after a refusal too, because any response shows that the connection still
    // works.
    return promise.finally(() => clearTimeout(waitTimer));
  }
}
