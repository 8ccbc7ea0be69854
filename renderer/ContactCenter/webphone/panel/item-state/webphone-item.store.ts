import { inject, Service } from '@angular/core';
import { BaseStore } from '@core/store/base-store';
import { randomGuid } from '@core/utils/guid-utils.model';
import { WebphoneUiStateQuery } from '../ui-state/webphone-ui-state.query';
import type { WebphoneItemSize } from '../ui-state/webphone-ui-state.store';
import type { ContactScreenGroup } from './contact-screen.model';

/** The screens that a card can open for its call. */
export type WebphoneItemCallState = 'dialpad' | 'transfer' | 'consultative' | 'campaign';

export type WebphoneItemState = {
  /** Null for the idle card. */
  callid: string | null;
  state: WebphoneItemSize;
  /** Small while the dial pad is closed. */
  dialpadState: WebphoneItemSize;
  /** Whether the idle card shows its settings. */
  settingsState: 'hidden' | 'visible';
  /** Null if none of the call's screens is open. */
  callState: WebphoneItemCallState | null;
  hover: boolean;
  /** The text in the dial pad's number field. */
  phoneNumber: string;
  /** The tones that the user has sent during this call. */
  dtmfDigits: string;
  contactScreenItems: readonly ContactScreenGroup[];
};

/** The state of one softphone card. The call itself is in `WebphoneCallStore`. */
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
