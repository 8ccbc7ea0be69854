import type { Observable } from 'rxjs';

export type SipDirection = 'incoming' | 'outgoing';
/** Who ended a session, or sent a message: the user, the other side, or the library by itself. */
export type SipOriginator = 'local' | 'remote' | 'system';
export type SipIdentity = { displayName: string; user: string };

/** The headers of a request; a missing one is undefined. */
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
      /** What the other side ended it with. */
      message: ({ method: string } & SipHeaders) | null;
      /** Set when the platform refused the call. */
      status: number | null;
    };

/**
 * Why a request was not accepted. A status is the platform's refusal; null means that it cannot be
 * reached. The adapter decides this for all requests, and sees to it that the connection is made anew.
 */
export type SipFailure = { status: number | null };

/** One call on the wire. Its events complete after `ended`. */
export type SipSession = {
  readonly id: string;
  readonly direction: SipDirection;
  readonly localIdentity: SipIdentity;
  readonly remoteIdentity: SipIdentity;
  /** Null while an incoming call is not answered. */
  readonly connection: RTCPeerConnection | null;
  readonly isMuted: boolean;
  /** Waits for the user to answer. */
  readonly isRinging: boolean;
  readonly isEnded: boolean;
  readonly events$: Observable<SipSessionEvent>;
  answer(microphone: MediaStream): void;
  /** The status refuses a call that rings, and goes with the end of any other. */
  terminate(status?: number): void;
  /** Resolves when the other side took it. */
  sendInfo(contentType: string, body: string): Promise<void>;
  mute(): void;
  unmute(): void;
  /** Sends another microphone's sound from now on; changes take their turn. */
  changeMicrophone(track: MediaStreamTrack): Promise<void>;
};

export type SipUserAgentEvent =
  | { type: 'connected' }
  | { type: 'disconnected' }
  | { type: 'registered' }
  | { type: 'unregistered' }
  /** The platform refused the line. Unless that is final, the adapter goes on trying. */
  | { type: 'registrationRefused'; status: number; isFinal: boolean }
  /** Told before the session's first event, so that none is missed. */
  | { type: 'session'; session: SipSession; request: SipHeaders };

export type SipUserAgentSettings = {
  /** "host" or "host:port" of each, in the order in which they are tried. */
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
  onFailed?: (failure: SipFailure) => void;
};

/** The softphone's line to the telephone platform. It reconnects, and registers again, by itself. */
export type SipUserAgent = {
  readonly isConnected: boolean;
  readonly isRegistered: boolean;
  /** False once it was stopped for good. */
  readonly isAlive: boolean;
  readonly events$: Observable<SipUserAgentEvent>;
  start(): void;
  stop(): void;
  register(): void;
  /** For a registration that may have lapsed without a word; does nothing on a line that has none. */
  renewRegistration(): void;
  unregister(): void;
  setDisplayName(name: string): void;
  /** The new session was announced before it is returned. */
  call(target: string, options: SipCallOptions): SipSession;
  sendMessage(target: string, body: string, options?: SipMessageOptions): void;
};

/** Busy, declined and unanswered calls were not refused by the platform. */
export const isPlatformRefusal = (status: number | null): boolean =>
  status === 403 || (status !== null && status >= 500 && status < 600);

/** An address that names no port means 443; whatever follows the port is dropped. */
export function toSocketAddress(proxy: string): string {
  const { hostname, port } = new URL(`https://${proxy}`);
  return `wss://${hostname}:${port || '443'}`;
}
