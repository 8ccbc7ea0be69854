import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { SipSession } from '../sip/sip.model';
import type { WebphoneCall } from './webphone-call.model';

export type WebphoneCallState = {
  /** A copy from the moment when the active call changed. It is not updated afterwards. */
  previousCall: WebphoneCall | null;
};

/** Contains the calls in the order of their arrival. The active call is the one in front of the user. */
@Service()
export class WebphoneCallStore extends BaseEntityStore<WebphoneCall, WebphoneCallState> {
  /** The live SIP sessions by call id. They are kept out of the state because the library changes them. */
  readonly webphoneSessions = new Map<string, SipSession>();

  constructor() {
    super({ previousCall: null, loading: false }, { name: 'webphone-call', idKey: 'callid' });
  }
}
