import type { Observable } from 'rxjs';

/** A working connection answers a request within this time, even in a bad network. */
export const maxAnswerMs = 8000;

export type SipDirection = 'incoming' | 'outgoing';
/** Names who ended a session or sent a message: the user, the other side, or the library itself. */
export type SipOriginator = 'local' | 'remote' | 'system';
export type SipIdentity = { displayName: string; user: string };

/** Returns undefined for a missing header. */
export type SipHeaders = { getHeader(name: string): string | undefined };

export type SipSessionEvent =
  | { type: 'accepted' }
  | { type: 'info'; originator: SipOriginator; body: string }
  | { type: 'reinvite'; reject: () => void }
  | { type: 'peerConnection'; connection: RTCPeerConnection }
  | {
      type: 'ended';
      originator: SipOriginator;
      cause: string;
      /** The request or response that ended the session, if it came from the other side. */
      message: ({ method: string } & SipHeaders) | null;
      /** The SIP status, if the platform refused the call. */
      status: number | null;
    };

/**
 * Why a request has failed. A status means that the platform refused it. Null means that there was no
 * answer, and then the user agent reconnects.
 */
export type SipFailure = { status: number | null };

/** A SIP session. `events$` completes after `ended`. */
export type SipSession = {
  readonly id: string;
  readonly direction: SipDirection;
  readonly localIdentity: SipIdentity;
  readonly remoteIdentity: SipIdentity;
  /** Null until an incoming call is answered. */
  readonly connection: RTCPeerConnection | null;
  readonly isMuted: boolean;
  /** True until an incoming call is answered or ends. */
  readonly isRinging: boolean;
  readonly isEnded: boolean;
  readonly events$: Observable<SipSessionEvent>;
  answer(microphone: MediaStream): void;
  /**
   * For a ringing call, `status` is the SIP status of the rejection. For other calls,
   * it is the reason for the end.
   */
  terminate(status?: number): void;
  /** Resolves when the other side has accepted the request. */
  sendInfo(contentType: string, body: string): Promise<void>;
  mute(): void;
  unmute(): void;
  /** Replaces the microphone. Several changes are made one after another. */
  changeMicrophone(track: MediaStreamTrack): Promise<void>;
};

export type SipUserAgentEvent =
  | { type: 'connected' }
  | { type: 'disconnected' }
  | { type: 'registered' }
  | { type: 'unregistered' }
  /** The platform refused the registration. Unless the refusal is final, the user agent tries again. */
  | { type: 'registrationRefused'; status: number; isFinal: boolean }
  /** Emitted before the session's first event, so that none is missed. */
  | { type: 'session'; session: SipSession; request: SipHeaders };

export type SipUserAgentSettings = {
  /** Each is "host" or "host:port". They are tried in this order. */
  proxies: string[];
  user: string;
  password: string;
  userAgent: string;
  registerHeaders: string[];
  registerExpiresSec: number;
  noAnswerTimeoutSec: number;
  maxRecoveryIntervalSec: number;
};

export type SipCallOptions = { microphone: MediaStream; headers: string[] };
export type SipMessageOptions = {
  headers?: string[];
  contentType?: string;
  /** The user agent reconnects if there is no answer in this time. The library itself would wait for 32 s. */
  maxWaitMs?: number;
  onFailed?: (failure: SipFailure) => void;
};

/** The connection to the telephone platform. It reconnects and registers again automatically. */
export type SipUserAgent = {
  readonly isConnected: boolean;
  readonly isRegistered: boolean;
  /** True between `start` and `stop`. */
  readonly isAlive: boolean;
  readonly events$: Observable<SipUserAgentEvent>;
  start(): void;
  stop(): void;
  register(): void;
  /** Registers again in case the platform has lost the registration. Does nothing if there was none. */
  renewRegistration(): void;
  unregister(): void;
  setDisplayName(name: string): void;
  /** Emits a `session` event before it returns the session. */
  call(target: string, options: SipCallOptions): SipSession;
  sendMessage(target: string, body: string, options?: SipMessageOptions): void;
};

/** Returns false for busy, declined and unanswered calls. */
export const isPlatformRefusal = (status: number | null): boolean =>
  status === 403 || (status !== null && status >= 500 && status < 600);

/** The default port is 443. Anything behind the port is ignored. */
export function toSocketAddress(proxy: string): string {
  const { hostname, port } = new URL(`https://${proxy}`);
  return `wss://${hostname}:${port || '443'}`;
}
