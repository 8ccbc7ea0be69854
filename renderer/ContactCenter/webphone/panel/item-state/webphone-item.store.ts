import { inject, Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { randomGuid } from '@core/utils/guid-utils.model';
import { WebphoneUiStateQuery } from '../ui-state/webphone-ui-state.query';
import type { WebphoneItemSize } from '../ui-state/webphone-ui-state.store';
import type { ContactScreenGroup } from './contact-screen.model';

/** The screen that is open beside a call. */
export type WebphoneItemCallState = 'dialpad' | 'transfer' | 'consultative' | 'campaign';

export type WebphoneItemState = {
  /** Null for the idle card. */
  callid: string | null;
  state: WebphoneItemSize;
  /** A bar, or the keys. */
  dialpadState: WebphoneItemSize;
  /** The settings screen of the idle card. */
  settingsState: 'hidden' | 'visible';
  /** Null for the plain view of the call. */
  callState: WebphoneItemCallState | null;
  hover: boolean;
  /** What is typed on the dial pad. */
  phoneNumber: string;
  /** The tones that were sent during the call. */
  dtmfDigits: string;
  contactScreenItems: readonly ContactScreenGroup[];
};

/** What one card of the panel shows. It knows its call only by id. */
@Service({ autoProvided: false })
export class WebphoneItemStore extends BaseStore<WebphoneItemState> {
  constructor() {
    const { defaultState, defaultDialpadState } = inject(WebphoneUiStateQuery).getValue();
    super(
      {
        callid: null,
        state: defaultState,
        dialpadState: defaultDialpadState,
        settingsState: 'hidden',
        callState: null,
        hover: false,
        phoneNumber: '',
        dtmfDigits: '',
        contactScreenItems: [],
      },
      { name: `webphone-widget-item__${randomGuid()}` },
    );
  }
}
