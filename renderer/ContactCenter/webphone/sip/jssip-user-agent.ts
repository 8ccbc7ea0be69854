import { UA, WebSocketInterface } from 'jssip';
import type { IncomingResponse } from 'jssip/lib/SIPMessage';
import type { RTCSessionEvent } from 'jssip/lib/UA';
import { Subject } from 'rxjs';
import './jssip-debug'; // Must run before the library writes any output
import { JsSipSession } from './jssip-session';
import {
  type SipCallOptions,
  type SipFailure,
  type SipMessageOptions,
  type SipSession,
  type SipUserAgent,
  type SipUserAgentEvent,
  type SipUserAgentSettings,
  toSocketAddress,
} from './sip.model';
import {
  nextUserAgentState,
  type UserAgentState,
  type UserAgentStep,
} from './user-agent-state.model';

const firstRegistrationPauseSec = 2;
/** SIP status codes for an incorrect password or a blocked line. */
const passwordRefusals = [401, 403, 407];

/** Removes line breaks, because they would start a new header. */
const singleLine = (text: string): string => text.replace(/[\r\n]+/g, ' ');

export class JsSipUserAgent implements SipUserAgent {
  private readonly _events$ = new Subject<SipUserAgentEvent>();
  readonly events$ = this._events$.asObservable();
  private readonly sessions = new Map<string, JsSipSession>();
  private readonly sockets: WebSocketInterface[];
  private readonly userAgent: UA;
  private readonly maxPauseSec: number;
  private state: UserAgentState = 'idle';
  private registrationPauseSec = firstRegistrationPauseSec;
  private registrationTimer: number | undefined;

  constructor(settings: SipUserAgentSettings) {
    const { proxies } = settings;
    this.maxPauseSec = settings.maxRecoveryIntervalSec;
    this.sockets = proxies.map((proxy) => new WebSocketInterface(toSocketAddress(proxy)));
    this.userAgent = new UA({
      // Without weights, the library picks a proxy at random.
      sockets: this.sockets.map((socket, index) => ({ socket, weight: proxies.length - index })),
      uri: `sip:${settings.user}@${proxies[0]}`,
      authorization_user: settings.user,
      password: settings.password,
      user_agent: settings.userAgent,
      register: false,
      register_expires: settings.registerExpiresSec,
      no_answer_timeout: settings.noAnswerTimeoutSec,
      connection_recovery_max_interval: settings.maxRecoveryIntervalSec,
      session_timers: false, // The platform doesn't expect refreshes, and one could end the call
    });
    this.userAgent.registrator().setExtraHeaders(settings.registerHeaders.map(singleLine));
    this.handleLibraryEvents();
  }

  get isConnected(): boolean {
    return this.state === 'connected' || this.state === 'registered';
  }
  get isRegistered(): boolean {
    return this.state === 'registered';
  }
  get isAlive(): boolean {
    return this.state !== 'idle' && this.state !== 'stopped';
  }

  start(): void {
    this.changeState('start');
    this.userAgent.start();
  }

  stop(): void {
    this.changeState('stop');
    clearTimeout(this.registrationTimer);
    this.userAgent.stop();
  }

  register(): void {
    this.userAgent.register();
  }

  renewRegistration(): void {
    if (this.isRegistered) this.userAgent.register();
  }

  unregister(): void {
    this.userAgent.unregister();
  }

  setDisplayName(name: string): void {
    this.userAgent.set('display_name', singleLine(name));
  }

  call(target: string, { microphone, headers }: SipCallOptions): SipSession {
    const { id } = this.userAgent.call(target, {
      mediaStream: microphone,
      extraHeaders: headers.map(singleLine),
    });
    const session = this.sessions.get(id);
    if (!session) throw new Error(`the library did not announce the session ${id}`);
    return session;
  }

  sendMessage(target: string, body: string, options: SipMessageOptions = {}): void {
    const { headers = [], contentType, maxWaitMs, onFailed } = options;
    const reconnect = () => this.reconnect(); // The library then reports the message as failed
    const waitTimer = maxWaitMs === undefined ? undefined : window.setTimeout(reconnect, maxWaitMs);
    this.userAgent.sendMessage(target, body, {
      contentType,
      extraHeaders: headers.map(singleLine),
      eventHandlers: {
        succeeded: () => clearTimeout(waitTimer),
        failed: ({ response }) => {
          clearTimeout(waitTimer);
          // `handleFailure` also reconnects if necessary, so it must be called even without
          // `onFailed`.
          const failure = this.handleFailure(response);
          onFailed?.(failure);
        },
      },
    });
  }

  private handleLibraryEvents(): void {
    const { userAgent } = this;
    userAgent.on('connected', () => this.changeStateAndEmit('connect', { type: 'connected' }));
    userAgent.on('registered', () => {
      this.registrationPauseSec = firstRegistrationPauseSec;
      this.changeStateAndEmit('register', { type: 'registered' });
    });
    userAgent.on('unregistered', () =>
      this.changeStateAndEmit('unregister', { type: 'unregistered' }),
    );
    userAgent.on('disconnected', () => {
      clearTimeout(this.registrationTimer); // After reconnecting, the library registers by itself
      this.changeStateAndEmit('lose', { type: 'disconnected' });
      for (const session of this.sessions.values()) session.endIfUnanswered();
    });
    userAgent.on('registrationFailed', ({ response }) => {
      const { status } = this.handleFailure(response);
      if (status !== null) this.handleRegistrationRefusal(status);
    });
    userAgent.on('newRTCSession', (event: RTCSessionEvent) => this.addSession(event));
  }

  /**
   * Retries after the platform has refused the registration, unless the password is wrong or the
   * line is blocked. During a call, always retries, because giving up would end the call.
   */
  private handleRegistrationRefusal(status: number): void {
    const isFinal = passwordRefusals.includes(status) && this.sessions.size === 0;
    if (!isFinal) this.registerAfterPause();
    this._events$.next({ type: 'registrationRefused', status, isFinal });
  }

  /** Each pause is twice as long as the one before. */
  private registerAfterPause(): void {
    const pauseMs = this.registrationPauseSec * 1000;
    this.registrationPauseSec = Math.min(this.registrationPauseSec * 2, this.maxPauseSec);
    clearTimeout(this.registrationTimer);
    this.registrationTimer = window.setTimeout(() => this.register(), pauseMs);
  }

  /** Returns why a request failed. Also reconnects if there was no response at all. */
  private handleFailure(response: IncomingResponse | null): SipFailure {
    if (response) return { status: response.status_code };
    this.reconnect();
    return { status: null };
  }

  /** Closes a connection that no longer answers requests. The library then opens a new one. */
  private reconnect(): void {
    const silentSocket = this.sockets.find((socket) => socket.isConnected());
    silentSocket?.disconnect();
    silentSocket?.ondisconnect(true);
  }

  private addSession({ session: rtcSession, request }: RTCSessionEvent): void {
    const session = new JsSipSession(rtcSession, {
      isConnected: () => this.isConnected,
      reconnect: () => this.reconnect(),
    });
    this.sessions.set(session.id, session);
    session.events$.subscribe({
      next: (event) => {
        // Status 403 means that the platform has lost the registration.
        const isUnregistered = event.type === 'ended' && event.status === 403;
        if (isUnregistered) this.renewRegistration();
      },
      complete: () => this.sessions.delete(session.id),
    });
    this._events$.next({ type: 'session', session, request });
  }

  private changeStateAndEmit(step: UserAgentStep, event: SipUserAgentEvent): void {
    this.changeState(step);
    this._events$.next(event);
  }

  private changeState(step: UserAgentStep): void {
    this.state = nextUserAgentState(this.state, step);
  }
}
