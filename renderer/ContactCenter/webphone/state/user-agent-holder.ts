/*
 * Holds the live user agent and the audio device subscriptions in one subject, which is read with
 * `get` and changed with `update`.
 */
import { Service } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged, map, type Subscription } from 'rxjs';
import type { SipUserAgent } from '../sip/sip.model';

type LiveObjects = {
  userAgent: SipUserAgent | null;
  audioInputSubscription: Subscription | null;
  audioOutputSubscription: Subscription | null;
};

/** Keeps what is alive beside the softphone's store, which holds data only. */
@Service()
export class UserAgentHolder {
  private readonly _live$ = new BehaviorSubject<LiveObjects>({
    userAgent: null,
    audioInputSubscription: null,
    audioOutputSubscription: null,
  });
  /**
   * Changes to the audio subscriptions also make `_live$` emit. Without `distinctUntilChanged`,
   * subscribers would receive the same user agent again.
   */
  readonly userAgent$ = this._live$.pipe(
    map(({ userAgent }) => userAgent),
    distinctUntilChanged(),
  );

  get(): LiveObjects {
    return this._live$.value;
  }

  /**
   * Omitted fields keep their values, so pass null to clear one. A replaced subscription isn't
   * unsubscribed here.
   */
  update(change: Partial<LiveObjects>): void {
    this._live$.next({ ...this.get(), ...change });
  }
}
