/*
 * Keeps three independent signals that change only through the setters, and offers each one as a
 * read-only signal and as an observable. Setting one doesn't touch the others, so a lost
 * connection must be reported to both `setConnected` and `setRegistered`.
 */
import { Service, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import type { SipUserAgent } from '../sip/sip.model';

/** The SIP user agent, and whether it is connected to the telephone platform and registered. */
@Service()
export class WebphoneSignalStore {
  private readonly _userAgent = signal<SipUserAgent | null>(null);
  private readonly _connected = signal(false);
  private readonly _registered = signal(false);
  readonly userAgent = this._userAgent.asReadonly();
  readonly connected = this._connected.asReadonly();
  readonly registered = this._registered.asReadonly();
  /**
   * `toObservable` emits from an effect, so quick changes merge: false and then true in one go
   * yields only true.
   */
  readonly userAgent$ = toObservable(this.userAgent);
  readonly connected$ = toObservable(this.connected);
  readonly registered$ = toObservable(this.registered);

  setUserAgent(userAgent: SipUserAgent): void {
    this._userAgent.set(userAgent);
  }

  setConnected(isConnected: boolean): void {
    this._connected.set(isConnected);
  }

  setRegistered(isRegistered: boolean): void {
    this._registered.set(isRegistered);
  }
}
