import { inject, Service } from '@angular/core';
import { filter, firstValueFrom, takeUntil, timer } from 'rxjs';
import { WebphoneRtcAudioService } from '../audio/webphone-rtc-audio.service';
import {
  isAutoAnswerCall,
  isCallIdle,
  wasAnswered,
  WebphoneCampaignCallUtils,
} from '../calls/call-rules.model';
import { WebphoneCallStateService } from '../calls/webphone-call-state.service';
import type { WebphoneCall } from '../calls/webphone-call.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';
import { WebphoneCallMethodsService } from './webphone-call-methods.service';

const { isCampaignCallPreview } = WebphoneCampaignCallUtils;

/** Answers a campaign call automatically, if the platform asks for it. */
@Service()
export class AutoAnswer {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneCallStateService = inject(WebphoneCallStateService);
  private readonly webphoneCallMethodsService = inject(WebphoneCallMethodsService);
  private readonly webphoneRtcAudioService = inject(WebphoneRtcAudioService);

  /**
   * Answers the call after the given number of seconds if it is still ringing. The automatic answer
   * is cancelled if the agent is busy with another call in the meantime.
   */
  answerAfter(seconds: number, callid: string): void {
    const autoAnswerCancelled$ = this.webphoneCallQuery
      .selectEntity(callid)
      .pipe(filter((call) => !call || !isWaitingForAutoAnswer(call)));
    const busyWithOtherCall$ = this.webphoneCallQuery
      .selectAll()
      .pipe(filter(() => this.webphoneCallMethodsService.isBusyWithOtherCall(callid)));
    busyWithOtherCall$
      .pipe(takeUntil(autoAnswerCancelled$))
      .subscribe(() => this.webphoneCallStateService.cancelAutoAnswer(callid));
    timer(seconds * 1000)
      .pipe(takeUntil(autoAnswerCancelled$))
      .subscribe(() => void this.answerAutomatically(callid));
  }

  private async answerAutomatically(callid: string): Promise<void> {
    try {
      await this.webphoneCallMethodsService.answerAutomatically(callid);
    } catch (error) {
      console.warn('[OnCallCampaign]: The call could not be answered automatically', error);
    }
    const isStillRinging = this.webphoneCallQuery.getCall(callid)?.session.isRinging;
    if (isStillRinging) {
      this.webphoneCallStateService.cancelAutoAnswer(callid); // The agent can still answer manually
      return;
    }
    // Play the sound only after the call is connected, because connecting stops any ringtone.
    const answeredOrEnded$ = this.webphoneCallQuery
      .selectEntity(callid)
      .pipe(filter((call) => !call || wasAnswered(call) || isCallIdle(call)));
    const call = await firstValueFrom(answeredOrEnded$);
    if (call && !isCallIdle(call)) await this.webphoneRtcAudioService.playAutoAnswerRing();
  }
}

const isWaitingForAutoAnswer = (call: WebphoneCall): boolean =>
  isAutoAnswerCall(call) && isCampaignCallPreview(call) && !isCallIdle(call);
