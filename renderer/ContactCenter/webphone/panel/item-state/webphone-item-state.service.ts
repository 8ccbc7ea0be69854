/*
 * Writes all changes to a card's store, and keeps the fields that depend on each other consistent
 * by setting them in one update. The simple setters store their value as it is, while those for
 * the size, the dial pad, the settings and the call screen also adjust other fields. Expanding
 * looks up the card's call through the callid in the store, so the callid has to be set first.
 */
import { inject, Service } from '@angular/core';
import { hasManyParties, isCampaignCall } from '../../calls/call-rules.model';
import { WebphoneCallQuery } from '../../calls/webphone-call.query';
import { WebphoneUiStateQuery } from '../ui-state/webphone-ui-state.query';
import type { WebphoneItemSize } from '../ui-state/webphone-ui-state.store';
import type { ContactScreenGroup } from './contact-screen.model';
import {
  type WebphoneItemCallState,
  type WebphoneItemState,
  WebphoneItemStore,
} from './webphone-item.store';

/** Changes the state of a card. Opening a screen also expands the card. */
@Service({ autoProvided: false })
export class WebphoneItemStateService {
  private readonly store = inject(WebphoneItemStore);
  private readonly webphoneUiStateQuery = inject(WebphoneUiStateQuery);
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);

  updateCallid(callid: string | null): void {
    this.store.update({ callid });
  }

  updateDtmfDigits(dtmfDigits: string): void {
    this.store.update({ dtmfDigits });
  }

  updatePhoneNumber(phoneNumber: string): void {
    this.store.update({ phoneNumber });
  }

  updateContactsScreenItems(contactScreenItems: readonly ContactScreenGroup[]): void {
    this.store.update({ contactScreenItems });
  }

  updateHoverState(hover: boolean): void {
    this.store.update({ hover });
  }

  /**
   * Without an argument, the card gets the default size that the UI state holds at that moment.
   */
  updateState(size: WebphoneItemSize = this.webphoneUiStateQuery.getValue().defaultState): void {
    if (size === 'small') {
      // A small card has no room for a screen, so all of them close with it. The typed phone
      // number and the sent tones are kept.
      this.store.update({
        state: size,
        dialpadState: 'small',
        settingsState: 'hidden',
        callState: null,
      });
      return;
    }
    const call = this.webphoneCallQuery.getCall(this.store.getValue().callid);
    const hasCampaignDetails = !!call && isCampaignCall(call) && !hasManyParties(call);
    // Collapsing has cleared `callState`, so the details of a campaign call are opened again here.
    // For other calls and for conferences `callState` stays as it is.
    if (hasCampaignDetails) this.store.update({ state: size, callState: 'campaign' });
    else this.store.update({ state: size });
  }

  updateDialpadState(
    dialpadState: WebphoneItemSize = this.webphoneUiStateQuery.getValue().defaultDialpadState,
  ): void {
    // Spreading false adds no field, so closing the dial pad leaves the card's size alone.
    this.store.update({ dialpadState, ...(dialpadState === 'large' && { state: 'large' }) });
  }

  updateSettingsState(settingsState: WebphoneItemState['settingsState']): void {
    this.store.update({ settingsState, ...(settingsState === 'visible' && { state: 'large' }) });
  }

  /** Opens the given screen for the call. Null closes the open screen and collapses the card. */
  updateCallState(callState: WebphoneItemCallState | null): void {
    // The campaign details are the one screen that opens without the dial pad.
    const hasDialpad = callState !== null && callState !== 'campaign';
    this.store.update({
      callState,
      state: callState ? 'large' : 'small',
      dialpadState: hasDialpad ? 'large' : 'small',
    });
  }
}
