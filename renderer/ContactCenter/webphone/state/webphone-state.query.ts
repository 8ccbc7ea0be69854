/*
 * Gives the softphone's code read access to its state. Stored data and settings come from
 * `WebphoneStore`, while the user agent and its registration come from `WebphoneSignalStore`. On
 * construction it also waits for loading and registration, and then notifies the desktop host.
 */
import { inject, Service } from '@angular/core';
import { IPC_PLATFORM } from '@core/platform/window';
import { BaseQuery } from '@core/store/base-query';
import { whenLoaded } from '@core/store/when-loaded';
import { combineLatest, filter, take } from 'rxjs';
import { findRingByName, type Ringtone } from './ringtone.model';
import type { SipUserAgent } from '../sip/sip.model';
import { WebphoneSignalStore } from './webphone-signal.store';
import { WebphoneStore, type WebphoneStoreState } from './webphone.store';

@Service()
export class WebphoneStateQuery extends BaseQuery<WebphoneStoreState> {
  private readonly webphoneSignalStore = inject(WebphoneSignalStore);

  readonly audioElement$ = whenLoaded(this, this.select('audioElement'));
  readonly ringName$ = whenLoaded(this, this.select('ringName'));
  readonly businessNumber$ = whenLoaded(this, this.select('businessNumber'));
  /**
   * Unlike the streams above, this one doesn't wait for the store to load, and it emits null while
   * there is no user agent.
   */
  readonly userAgent$ = this.webphoneSignalStore.userAgent$;

  constructor() {
    const store = inject(WebphoneStore);
    super(store, () => store.init());
    // Must be injected here, because `inject` doesn't work in the later callback. The `?.` covers
    // running without a desktop host. `take(1)` keeps a renewed registration from notifying the
    // host again.
    const ipcPlatform = inject(IPC_PLATFORM);
    // Tell the desktop host that the softphone is ready to dial. If a link started the application,
    // the host then sends the phone number from that link.
    combineLatest([this.selectLoading(), this.webphoneSignalStore.registered$])
      .pipe(
        filter(([isLoading, isRegistered]) => !isLoading && isRegistered),
        take(1),
      )
      .subscribe(() => ipcPlatform?.init('webphone'));
  }

  get userAgent(): SipUserAgent | null {
    return this.webphoneSignalStore.userAgent();
  }
  /**
   * Asks the user agent itself instead of reading the `connected` signal, which is only as recent
   * as the last `setConnected` call. False if there is no user agent.
   */
  get isConnected(): boolean {
    return this.userAgent?.isConnected ?? false;
  }
  /**
   * Null until `updateProxy` has been called.
   */
  get webRtcProxy(): string | null {
    return this.getValue().webRtcProxy;
  }
  get registerExpiresSec(): number {
    return this.getValue().registerExpiresSec;
  }
  /**
   * In seconds, although the name doesn't say so: 305 is just over five minutes.
   */
  get noAnswerTimeout(): number {
    return this.getValue().noAnswerTimeout;
  }
  get connectionRecoveryIntervalSec(): number {
    return this.getValue().connectionRecoveryIntervalSec;
  }
  get wsConnectionTimeoutSec(): number {
    return this.getValue().wsConnectionTimeoutSec;
  }
  get audioDir(): string {
    return this.getValue().audioDir;
  }
  get defaultRingVolume(): number {
    return this.getValue().defaultRingVolume;
  }
  /**
   * Turns the stored name into a ringtone: "Default" gives `00_Ringtone_Default.mp3`. Undefined if
   * no ringtone has that name.
   */
  get defaultRing(): Ringtone | undefined {
    return findRingByName(this.getValue().defaultRingName);
  }
  get defaultSpeakerVolume(): number {
    return this.getValue().defaultSpeakerVolume;
  }
  get microphoneMaxGain(): number {
    return this.getValue().microphoneMaxGain;
  }
  get defaultMicrophoneGain(): number {
    return this.getValue().defaultMicrophoneGain;
  }
  get isEmbedded(): boolean {
    return this.getValue().isEmbedded;
  }
}
