/*
 * Gathers what the template needs to draw a connected call and its buttons. The call, its open
 * screen and the mute state come from the item query, the connection from the signal store, and
 * the callable numbers from the business numbers query. These signals are combined in controls,
 * where getCallControls decides which actions are allowed, so a change in one of them updates the
 * buttons. Clicks go back through the call methods controller or, for screens on the card, through
 * the item state service.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import {
  IconHangUpComponent,
  IconKeyboardComponent,
  IconMergeComponent,
  IconPauseComponent,
  IconPlayComponent,
} from '@ui-kit/icons/icons.component';
import { TimerPipe } from '@ui-kit/pipes/timer.pipe';
import {
  hasConsultativeCall,
  isCampaignCall,
  isConsultativeCall,
  WebphoneSupervisionCallUtils,
} from '../../calls/call-rules.model';
import { WebphoneCallMethodsController } from '../../controllers/webphone-call-methods.controller';
import { logFailure } from '../../state/webphone-error.model';
import { WebphoneSignalStore } from '../../state/webphone-signal.store';
import { CallButtonComponent } from '../buttons/call-button.component';
import { FootLabelDirective } from '../buttons/foot-label.directive';
import {
  IconAddToCallComponent,
  IconCampaignComponent,
  IconMicrophoneComponent,
  IconMicrophoneOffComponent,
  IconTransferComponent,
} from '../icons/webphone-icons.component';
import { WebphoneItemStateService } from '../item-state/webphone-item-state.service';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import type { WebphoneItemCallState } from '../item-state/webphone-item.store';
import { WebphoneCallUsersComponent } from '../parties/webphone-call-users.component';
import { WebphoneSettingsComponent } from '../settings/webphone-settings.component';
import { getCallControls } from './call-controls.model';
import { WebphoneCallSupervisionComponent } from './webphone-call-supervision.component';

/** Shows a connected call, with the people on it and buttons such as hold, mute and transfer. */
@Component({
  selector: 'app-webphone-call-progress',
  imports: [
    AsyncPipe,
    CallButtonComponent,
    FootLabelDirective,
    IconAddToCallComponent,
    IconCampaignComponent,
    IconHangUpComponent,
    IconKeyboardComponent,
    IconLabelDirective,
    IconMergeComponent,
    IconMicrophoneComponent,
    IconMicrophoneOffComponent,
    IconPauseComponent,
    IconPlayComponent,
    IconTransferComponent,
    RoundButtonComponent,
    TimerPipe,
    WebphoneCallSupervisionComponent,
    WebphoneCallUsersComponent,
    WebphoneSettingsComponent,
  ],
  templateUrl: './webphone-call-progress.component.html',
  styleUrl: './webphone-call-progress.component.scss',
})
export class WebphoneCallProgressComponent {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneItemService = inject(WebphoneItemStateService);
  protected readonly methods = inject(WebphoneCallMethodsController);
  /**
   * Template expressions can only reach members of the class, so the imported function is exposed
   * as a field.
   */
  protected readonly logFailure = logFailure;

  protected readonly call = this.webphoneItemQuery.call;
  /**
   * Holds the one screen that is open on the card, or null. As there is a single value, opening a
   * screen replaces the previous one.
   */
  protected readonly callState = computed(() => this.webphoneItemQuery.item().callState);
  protected readonly hasLine = inject(WebphoneSignalStore).connected;
  protected readonly isMuted = this.webphoneItemQuery.isMuted;
  /**
   * One number with mayCall is enough. An empty list gives false, which turns off mayDial.
   */
  private readonly hasNumbersForClientCalls = inject(BusinessNumbersQuery).selectSignal((numbers) =>
    numbers.getAll().some(({ mayCall }) => mayCall),
  );
  /**
   * Null while there is no call, so the template has to check it before reading a flag. Example:
   * if the call is active but hasLine is false, getCallControls returns false for mayHold,
   * mayTransfer, mayAddToCall, mayMerge and mayDial, while mayMute stays true unless the
   * supervision command is Spy.
   */
  protected readonly controls = computed(() => {
    const call = this.call();
    if (!call) return null;
    const { callState, dialpadState } = this.webphoneItemQuery.item();
    return getCallControls({
      call,
      callState,
      dialpadState,
      isActive: this.webphoneItemQuery.isActiveCall(),
      hasLine: this.hasLine(),
      hasNumbersForClientCalls: this.hasNumbersForClientCalls(),
    });
  });

  protected readonly isSupervision = WebphoneSupervisionCallUtils.isSupervisionCall;
  protected readonly isConsultation = isConsultativeCall;
  protected readonly isCampaign = isCampaignCall;

  /**
   * During a consultation, connects the client to the consulted person and ends the call for the
   * user. Otherwise, opens or closes the screen for choosing the person to transfer the call to.
   */
  protected transfer(): void {
    const call = this.call();
    if (!call) return;
    // Either check is enough, so the button completes the transfer both from the consultation and
    // from the call that has one.
    const isConsulting = isConsultativeCall(call) || hasConsultativeCall(call);
    if (isConsulting) {
      // The click handler doesn't wait for the hangup. The transfer flag is what distinguishes
      // this from simply ending the call.
      void logFailure(this.methods.hangup({ callid: call.callid, transfer: true }));
    } else {
      this.toggleScreen('transfer');
    }
  }

  protected toggleScreen(callState: WebphoneItemCallState): void {
    // Example: with 'transfer' open, a second request for 'transfer' stores null and closes it,
    // while a request for another screen replaces it directly.
    this.webphoneItemService.updateCallState(this.callState() === callState ? null : callState);
  }
}
