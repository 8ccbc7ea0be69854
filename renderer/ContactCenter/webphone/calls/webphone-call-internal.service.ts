/*
 * Gathers the asynchronous parts of a new call, then passes them to the builder functions that
 * return the `WebphoneCall`. Nothing is stored here: `WebphoneCallStateService` adds the result to
 * the store, or releases its audio if the session ended during the awaits.
 */
import { inject, Service } from '@angular/core';
import { normalizePhone } from '@core/utils/phone-utils.model';
import { WebphoneRtcAudioHelperService } from './webphone-rtc-audio-helper.service';
import {
  type ConsultativeCallDetails,
  createConsultativeCall,
  createSessionCall,
  type SessionCallDetails,
} from './call-builders.model';
import { getSessionDirection } from './call-message.model';
import { PartyHelper } from './party-helper';
import type { SessionCall, WebphoneCall } from './webphone-call.model';
import { MediaController } from '../devices/media.controller';

/** Creates the `WebphoneCall` object for each new call. */
@Service()
export class WebphoneCallInternalService {
  private readonly mediaController = inject(MediaController);
  private readonly audioHelper = inject(WebphoneRtcAudioHelperService);
  private readonly partyHelper = inject(PartyHelper);

  /** Doesn't open the microphone for an incoming call, because the user may not answer. */
  async createSessionCall(details: SessionCallDetails): Promise<WebphoneCall> {
    const { session, cdata: callData } = details;
    const isOutgoing = getSessionDirection(callData, session.direction) === 'Outgoing';
    // Audio supplied in `details` is used as it is, and the call direction then has no effect on
    // it.
    const audio =
      details.audio ??
      (await this.audioHelper.createAudioController({ createMediaStream: isOutgoing }));
    const startedParty = await this.partyHelper.resolveBaseCallParty({
      number: session.remoteIdentity.user,
      validated: callData?.details.caller?.validated ?? false,
    });
    // Inserted after the last await, so a failed party lookup leaves no element behind.
    const audioElement = this.mediaController.insertAudioElement({
      id: `webphone.stream.${session.id}`,
      autoplay: true,
    });
    return createSessionCall({ ...details, audio }, startedParty, audioElement);
  }

  /**
   * Requests no audio of its own, because a consultation shares that of `parent`. If the parent
   * reference has no number, an empty string is normalized and looked up instead.
   */
  async createConsultativeCall(
    details: ConsultativeCallDetails,
    parent: SessionCall,
  ): Promise<WebphoneCall> {
    const { cdata: callData, stateInfo } = details.parentReference;
    const startedParty = await this.partyHelper.resolveBaseCallParty({
      number: normalizePhone(stateInfo?.number ?? ''),
      validated: callData.details.caller?.validated ?? false,
    });
    return createConsultativeCall(details, parent, startedParty);
  }
}
