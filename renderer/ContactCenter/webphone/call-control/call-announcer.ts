import { LiveAnnouncer } from '@angular/cdk/a11y';
import { inject, Service } from '@angular/core';
import { sleep } from '@core/utils/async-utils.model';
import { isCallIdle, isCampaignCall, wasAnswered } from '../calls/call-rules.model';
import { getPartyNameOrNumber } from '../calls/party-name.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';

/** The client's name comes a moment after the ring, and is to be heard in place of the number. */
const NAME_WAIT_MS = 500;

/** Tells the users of a screen reader who is calling. */
@Service()
export class CallAnnouncer {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly liveAnnouncer = inject(LiveAnnouncer);

  async announce(callid: string): Promise<void> {
    await sleep(NAME_WAIT_MS);
    const call = this.webphoneCallQuery.getEntity(callid);
    if (!call || wasAnswered(call) || isCallIdle(call)) return;
    const party = call.startedParty ?? call.parties[0];
    const kind = isCampaignCall(call) ? 'Campaign call' : 'Incoming call';
    const text = party ? `${kind}: ${getPartyNameOrNumber(party)}` : kind;
    await this.liveAnnouncer.announce(text, 'assertive');
  }
}
