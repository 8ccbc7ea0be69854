import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { SipSession } from '../sip/sip.model';
import type { WebphoneCall } from './webphone-call.model';

export type WebphoneCallState = {
  /** The previously active call, as it was when the user left it. It isn't updated afterwards. */
  previousCall: WebphoneCall | null;
};

/** Contains the calls, oldest first. The active call is the one whose card is in front. */
@Service()
export class WebphoneCallStore extends BaseEntityStore<WebphoneCall, WebphoneCallState> {
  /** The SIP sessions by call id. Not part of the state, because the SIP library modifies them. */
  readonly webphoneSessions = new Map<string, SipSession>();

  constructor() {
    super({ previousCall: null, loading: false }, { name: 'webphone-call', idKey: 'callid' });
  }
}
