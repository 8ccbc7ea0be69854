import { inject, Service } from '@angular/core';
import { ConfigStateService } from '@core/config/config-state.service';
import { BusinessNumbersService } from '@data/business-numbers/business-numbers.service';
import type { Subscription } from 'rxjs';
import type { Ringtone } from './ringtone.model';
import { WebphoneRingApiService } from './webphone-ring-api.service';
import type { WebphoneCustomError } from './webphone-error.model';
import type { SipUserAgent } from '../sip/sip.model';
import { UserAgentHolder } from './user-agent-holder';
import { WebphoneStore } from './webphone.store';

@Service()
export class WebphoneStateService {
  private readonly webphoneStore = inject(WebphoneStore);
  private readonly userAgentHolder = inject(UserAgentHolder);
  private readonly webphoneRingApiService = inject(WebphoneRingApiService);
  private readonly configStateService = inject(ConfigStateService);
  private readonly businessNumbersService = inject(BusinessNumbersService);

  updateUserAgent(userAgent: SipUserAgent): void {
    this.userAgentHolder.update({ userAgent });
  }

  updateProxy(webRtcProxy: string): void {
    this.webphoneStore.update({ webRtcProxy });
  }

  /** Stops the interval before. */
  updateCheckTimer(checkTimer: number | null): void {
    clearInterval(this.webphoneStore.getValue().checkTimer ?? undefined);
    this.webphoneStore.update({ checkTimer });
  }

  updateEmbedding(isEmbedded: boolean): void {
    this.webphoneStore.update({ isEmbedded });
  }

  /** Ends those that are replaced. */
  updateAudioSubscriptions(
    audioInputSubscription: Subscription | null,
    audioOutputSubscription: Subscription | null,
  ): void {
    const previous = this.userAgentHolder.get();
    if (previous.audioInputSubscription !== audioInputSubscription) {
      previous.audioInputSubscription?.unsubscribe();
    }
    if (previous.audioOutputSubscription !== audioOutputSubscription) {
      previous.audioOutputSubscription?.unsubscribe();
    }
    this.userAgentHolder.update({ audioInputSubscription, audioOutputSubscription });
  }

  async updateRing({ file, name }: Ringtone): Promise<void> {
    await this.webphoneRingApiService.setRing(file);
    this.configStateService.updateRingFile(file);
    this.webphoneStore.update({ ringName: name });
  }

  updateBusinessNumber(businessNumber: string | null): void {
    if (businessNumber) this.businessNumbersService.saveLastUsed(businessNumber);
    this.webphoneStore.update({ businessNumber });
  }

  /** The later error stays; a momentary one goes by itself. */
  updateCustomError(customError: WebphoneCustomError | null): void {
    clearTimeout(this.webphoneStore.getValue().customErrorTimer ?? undefined);
    const isMomentary = customError !== null && customError.duration !== 'permanently';
    const customErrorTimer = isMomentary
      ? setTimeout(() => this.updateCustomError(null), Number(customError.duration))
      : null;
    this.webphoneStore.update({ customError, customErrorTimer });
  }
}
