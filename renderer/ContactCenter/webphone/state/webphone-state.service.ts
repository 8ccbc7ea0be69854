/*
 * Makes the changes to the softphone's state that other code asks for. The user agent goes to the
 * signal store and everything else to `WebphoneStore`. Some changes also reach further: a ringtone
 * is saved on the server and in the configuration, and a business number is remembered as the last
 * used one.
 */
import { inject, Service } from '@angular/core';
import { ConfigStateService } from '@core/config/config-state.service';
import { BusinessNumbersService } from '@data/business-numbers/business-numbers.service';
import type { Ringtone } from './ringtone.model';
import { WebphoneRingApiService } from './webphone-ring-api.service';
import type { WebphoneCustomError } from './webphone-error.model';
import type { SipUserAgent } from '../sip/sip.model';
import { WebphoneSignalStore } from './webphone-signal.store';
import { WebphoneStore } from './webphone.store';

@Service()
export class WebphoneStateService {
  private readonly webphoneStore = inject(WebphoneStore);
  private readonly webphoneSignalStore = inject(WebphoneSignalStore);
  private readonly webphoneRingApiService = inject(WebphoneRingApiService);
  private readonly configStateService = inject(ConfigStateService);
  private readonly businessNumbersService = inject(BusinessNumbersService);

  updateUserAgent(userAgent: SipUserAgent): void {
    this.webphoneSignalStore.setUserAgent(userAgent);
  }

  updateProxy(webRtcProxy: string): void {
    this.webphoneStore.update({ webRtcProxy });
  }

  /** Stores the timer that checks the connection, and stops the previous timer. */
  updateCheckTimer(checkTimer: number | null): void {
    // The old id must be read before the update overwrites it. With no timer,
    // `clearInterval(undefined)` does nothing.
    clearInterval(this.webphoneStore.getValue().checkTimer ?? undefined);
    this.webphoneStore.update({ checkTimer });
  }

  updateEmbedding(isEmbedded: boolean): void {
    this.webphoneStore.update({ isEmbedded });
  }

  /**
   * The server comes first: if the request rejects, the configuration and the store keep the old
   * ringtone, and the caller receives the error.
   */
  async updateRing({ file, name }: Ringtone): Promise<void> {
    await this.webphoneRingApiService.setRing(file);
    this.configStateService.updateRingFile(file);
    this.webphoneStore.update({ ringName: name });
  }

  updateBusinessNumber(businessNumber: string | null): void {
    // Null clears the current number but leaves the last used one, which the store can choose
    // again later.
    if (businessNumber) this.businessNumbersService.saveLastUsed(businessNumber);
    this.webphoneStore.update({ businessNumber });
  }

  /** Replaces the current error. An error with a duration disappears automatically. */
  updateCustomError(customError: WebphoneCustomError | null): void {
    // Without this, the old timer would remove the new error too early. If a 5000 ms error is
    // replaced after 3000 ms, the new one would vanish 2000 ms later.
    clearTimeout(this.webphoneStore.getValue().customErrorTimer ?? undefined);
    const duration = customError?.duration;
    // Tests the type because "permanently" and a missing error need no timer, while a duration of
    // 0 still does.
    const isTemporary = typeof duration === 'number';
    const customErrorTimer = isTemporary
      ? setTimeout(() => this.updateCustomError(null), duration)
      : null;
    this.webphoneStore.update({ customError, customErrorTimer });
  }
}
