import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import type { SipSession } from '../sip/sip.model';
import type { WebphoneCall } from './webphone-call.model';

export type WebphoneCallState = {
  /** As it was when the active call changed; it is not kept current. */
  previousCall: WebphoneCall | null;
};

/** The calls in the order in which they came; the active one is the one that the user works with. */
@Service()
export class WebphoneCallStore extends BaseEntityStore<WebphoneCall, WebphoneCallState> {
  /** The live sessions by call id. They are no data: the library changes them. */
  readonly webphoneSessions = new Map<string, SipSession>();

  constructor() {
    super({ previousCall: null, loading: false }, { name: 'webphone-call', idKey: 'callid' });
  }
}
