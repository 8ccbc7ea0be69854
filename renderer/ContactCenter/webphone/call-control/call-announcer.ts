import { LiveAnnouncer } from '@angular/cdk/a11y';
import { inject, Service } from '@angular/core';
import { sleep } from '@core/utils/async-utils.model';
import { isCallIdle, isCampaignCall, wasAnswered } from '../calls/call-rules.model';
import { getPartyNameOrNumber } from '../calls/party-name.model';
import { WebphoneCallQuery } from '../calls/webphone-call.query';

/** How long to wait for the client's name before announcing a call. */
const CLIENT_NAME_WAIT_MS = 500;

/** Announces incoming calls to screen reader users. */
@Service()
export class CallAnnouncer {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly liveAnnouncer = inject(LiveAnnouncer);
  private readonly unannouncedCallids = new Set<string>();

  /**
   * Announces simultaneous calls together, because a second announcement would replace the first.
   */
  async announce(callid: string): Promise<void> {
    this.unannouncedCallids.add(callid);
    await sleep(CLIENT_NAME_WAIT_MS);
    const callids = [...this.unannouncedCallids];
    const isLatestCall = callids.at(-1) === callid;
    if (!isLatestCall) return;
    const texts = callids.map((id) => this.describeCall(id)).filter((text) => text !== null);
    this.unannouncedCallids.clear();
    if (texts.length > 0) await this.liveAnnouncer.announce(texts.join(', '), 'assertive');
  }

  /** Returns null for a call that has stopped ringing. */
  private describeCall(callid: string): string | null {
    const call = this.webphoneCallQuery.getEntity(callid);
    if (!call || wasAnswered(call) || isCallIdle(call)) return null;
    const party = call.startedParty ?? call.parties[0];
    const kind = isCampaignCall(call) ? 'Campaign call' : 'Incoming call';
    return party ? `${kind}: ${getPartyNameOrNumber(party)}` : kind;
  }
}
