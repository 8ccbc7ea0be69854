import type { Observable } from 'rxjs';

/** If a request goes unanswered for this long, the connection is considered broken. */
export const maxAnswerMs = 8000;

export type SipDirection = 'incoming' | 'outgoing';
/** Who ended a session or sent a message: the user, the other side, or the library itself. */
export type SipOriginator = 'local' | 'remote' | 'system';
export type SipIdentity = { displayName: string; user: string };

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
      /** The request or response that ended the session, if it was sent by the other side. */
      message: ({ method: string } & SipHeaders) | null;
      /** The SIP status of the response that ended the session. Null if no response did. */
      status: number | null;
    };

/**
 * Why a request failed. A status means that the platform refused the request. Null means that the
 * request went unanswered, and that the user agent reconnects.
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
  /** Ends the call. `status` is a SIP status that tells the other side why. */
  terminate(status?: number): void;
  /** Resolves when the other side has accepted the request. */
  sendInfo(contentType: string, body: string): Promise<void>;
  mute(): void;
  unmute(): void;
  /** Replaces the microphone. Overlapping changes are made one after another. */
  changeMicrophone(track: MediaStreamTrack): Promise<void>;
};

export type SipUserAgentEvent =
  | { type: 'connected' }
  | { type: 'disconnected' }
  | { type: 'registered' }
  | { type: 'unregistered' }
  /**
   * The platform refused the registration. The user agent tries again unless the refusal is final.
   */
  | { type: 'registrationRefused'; status: number; isFinal: boolean }
  /** Emitted before the session's first event, so that subscribers don't miss any. */
  | { type: 'session'; session: SipSession; request: SipHeaders };

export type SipUserAgentSettings = {
  /** Each proxy is given as "host" or "host:port". They are tried in this order. */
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
  /** The user agent reconnects if there is no answer within this time. The default is 32 s. */
  maxWaitMs?: number;
  onFailed?: (failure: SipFailure) => void;
};

/** Connects to the telephone platform. After a lost connection, reconnects and registers again. */
export type SipUserAgent = {
  readonly isConnected: boolean;
  readonly isRegistered: boolean;
  /** True between `start` and `stop`. */
  readonly isAlive: boolean;
  readonly events$: Observable<SipUserAgentEvent>;
  start(): void;
  stop(): void;
  register(): void;
  /** Registers again if there was a registration, because the platform may have lost it. */
  renewRegistration(): void;
  unregister(): void;
  setDisplayName(name: string): void;
  /** Starts a call. Emits the `session` event before returning the session. */
  call(target: string, options: SipCallOptions): SipSession;
  sendMessage(target: string, body: string, options?: SipMessageOptions): void;
};

/**
 * Whether the platform refused the call. False if the other side was busy, declined or didn't
 * answer.
 */
export const isPlatformRefusal = (status: number | null): boolean =>
  status === 403 || (status !== null && status >= 500 && status < 600);

/** Returns the proxy's WebSocket address. The default port is 443. Ignores text after the port. */
export function toSocketAddress(proxy: string): string {
  const { hostname, port } = new URL(`https://${proxy}`);
  return `wss://${hostname}:${port || '443'}`;
}
