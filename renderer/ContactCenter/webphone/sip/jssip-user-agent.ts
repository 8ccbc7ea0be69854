import { UA, WebSocketInterface } from 'jssip';
import type { RTCSessionEvent } from 'jssip/lib/UA';
import { Subject } from 'rxjs';
import './jssip-debug'; // before the library says its first word
import { JsSipSession } from './jssip-session';
import {
  CONNECTION_ERROR_CAUSE,
  type SipCallOptions,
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

/** A line break would begin a header of its own. */
const singleLine = (text: string): string => text.replace(/[\r\n]+/g, ' ');

export class JsSipUserAgent implements SipUserAgent {
  private readonly _events$ = new Subject<SipUserAgentEvent>();
  readonly events$ = this._events$.asObservable();
  private readonly sessions = new Map<string, JsSipSession>();
  private readonly userAgent: UA;
  private state: UserAgentState = 'idle';

  constructor(settings: SipUserAgentSettings) {
    const { proxies } = settings;
    this.userAgent = new UA({
      // Without weights the library picks a proxy by chance.
      sockets: proxies.map((proxy, index) => ({
        socket: new WebSocketInterface(toSocketAddress(proxy)),
        weight: proxies.length - index,
      })),
      uri: `sip:${settings.user}@${proxies[0]}`,
      authorization_user: settings.user,
      password: settings.password,
      user_agent: settings.userAgent,
      register: false,
      register_expires: settings.registerExpiresSec,
      no_answer_timeout: settings.noAnswerTimeoutSec,
      connection_recovery_max_interval: settings.maxRecoveryIntervalSec,
      session_timers: false, // else a refresh that the platform does not expect can end a call
    });
    this.userAgent.registrator().setExtraHeaders(settings.registerHeaders.map(singleLine));
    this.listen();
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
    this.take('start');
    this.userAgent.start();
  }

  stop(): void {
    this.take('stop');
    this.userAgent.stop();
  }

  register(): void {
    this.userAgent.register();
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
    const { headers = [], contentType, onFailed } = options;
    this.userAgent.sendMessage(target, body, {
      contentType,
      extraHeaders: headers.map(singleLine),
      eventHandlers: { failed: ({ cause }) => onFailed?.(cause ?? '') },
    });
  }

  private listen(): void {
    const { userAgent } = this;
    userAgent.on('connected', () => this.tell('connect', { type: 'connected' }));
    userAgent.on('registered', () => this.tell('register', { type: 'registered' }));
    userAgent.on('unregistered', () => this.tell('unregister', { type: 'unregistered' }));
    userAgent.on('disconnected', () => {
      this.tell('lose', { type: 'disconnected' });
      for (const session of this.sessions.values()) session.giveUpRinging();
    });
    userAgent.on('registrationFailed', ({ cause = '' }) => {
      if (cause === CONNECTION_ERROR_CAUSE) return; // the library recovers from it
      this._events$.next({ type: 'registrationFailed', cause });
    });
    userAgent.on('newRTCSession', (event: RTCSessionEvent) => this.announce(event));
  }

  private announce({ session: rtcSession, request }: RTCSessionEvent): void {
    const session = new JsSipSession(rtcSession, () => this.isConnected);
    this.sessions.set(session.id, session);
    session.events$.subscribe({ complete: () => this.sessions.delete(session.id) });
    this._events$.next({ type: 'session', session, request });
  }

  private tell(step: UserAgentStep, event: SipUserAgentEvent): void {
    this.take(step);
    this._events$.next(event);
  }

  private take(step: UserAgentStep): void {
    this.state = nextUserAgentState(this.state, step);
  }
}
