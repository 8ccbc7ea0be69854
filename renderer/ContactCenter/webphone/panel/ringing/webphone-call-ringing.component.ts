/*
 * Derives what the card of an unanswered call shows from the call of its item and from the store
 * of all calls. The item's call gives the direction, the other party and the business number, and
 * the number of calls in the store tells whether this one waits behind another. The values are
 * signals built on each other, so a change to the call reaches the texts without any manual
 * subscription. The class performs no call action itself, but hands the controllers to the
 * template as protected fields.
 */
import { Component, computed, inject } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { NoAnswerAction } from '@core/config/config-document.model';
import { intervalCounter } from '@core/utils/stream-operators.model';
import { formatPhone } from '@core/utils/phone-utils.model';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { UserIconComponent } from '@data/people/user-icon.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import {
  IconHangUpComponent,
  IconInboundCallComponent,
  IconOutboundCallComponent,
  IconPhoneComponent,
  IconPauseComponent,
  IconVoiceMailComponent,
} from '@ui-kit/icons/icons.component';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { switchMap } from 'rxjs';
import { isOutgoingCall } from '../../calls/call-rules.model';
import { WebphoneCallQuery } from '../../calls/webphone-call.query';
import { WaitingCallController } from '../../controllers/waiting-call.controller';
import { WebphoneCallMethodsController } from '../../controllers/webphone-call-methods.controller';
import { logFailure } from '../../state/webphone-error.model';
import { WebphoneSignalStore } from '../../state/webphone-signal.store';
import { CallButtonComponent } from '../buttons/call-button.component';
import {
  IconMicrophoneComponent,
  IconMicrophoneOffComponent,
} from '../icons/webphone-icons.component';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { getPartyNameOrNumber } from '../../calls/party-name.model';

/** How often the text switches between the name of the business number and the number itself. */
const BN_TEXT_CHANGE_INTERVAL_IN_MS = 3000;

/** Shows an unanswered call, with the other party and buttons to answer or end it. */
@Component({
  selector: 'app-webphone-call-ringing',
  imports: [
    CallButtonComponent,
    CutTextDirective,
    IconHangUpComponent,
    IconInboundCallComponent,
    IconLabelDirective,
    IconMicrophoneComponent,
    IconMicrophoneOffComponent,
    IconOutboundCallComponent,
    IconPauseComponent,
    IconPhoneComponent,
    IconVoiceMailComponent,
    RoundButtonComponent,
    TooltipDirective,
    UserIconComponent,
  ],
  templateUrl: './webphone-call-ringing.component.html',
  styleUrl: './webphone-call-ringing.component.scss',
})
export class WebphoneCallRingingComponent {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  protected readonly methods = inject(WebphoneCallMethodsController);
  protected readonly waitingCallController = inject(WaitingCallController);
  /**
   * A template can only reach members of its class, so the imported function needs a field.
   */
  protected readonly logFailure = logFailure;

  protected readonly hasLine = inject(WebphoneSignalStore).connected;
  protected readonly call = this.webphoneItemQuery.call;
  /** True for incoming calls and campaign calls. */
  protected readonly isIncoming = computed(() => {
    const call = this.call();
    // Without a call this is false, so an empty item doesn't count as incoming.
    return !!call && !isOutgoingCall(call);
  });
  private readonly callCount = this.webphoneCallQuery.selectSignal((calls) => calls.getCount());
  /**
   * The count covers the whole store, including this call, so a second call is needed: 1 gives
   * false, 2 gives true.
   */
  protected readonly isCallWaiting = computed(() => this.isIncoming() && this.callCount() > 1);
  protected readonly isMuted = this.webphoneItemQuery.isMuted;

  /**
   * Falls back to the first party while `startedParty` is not set. Both can be missing, so the
   * readers below have to cope with undefined.
   */
  private readonly party = computed(() => this.call()?.startedParty ?? this.call()?.parties[0]);
  protected readonly imageUrl = computed(() => this.party()?.user?.avatars?.default_url);
  protected readonly name = computed(() => {
    const party = this.party();
    // At first, a supervision call has no other party.
    return (party && getPartyNameOrNumber(party)) || 'Supervisor call...';
  });

  /**
   * Reduced to a string of its own, so that other changes to the call don't start the lookup below
   * again. It is empty while there is no call.
   */
  private readonly targetNumber = computed(() => this.call()?.target.number ?? '');
  /**
   * `switchMap` drops the lookup of the former number, so a late result can't label the new one.
   * Until a result arrives the value is undefined, and the label falls back to an empty string.
   */
  private readonly ownBusinessNumber = toSignal(
    toObservable(this.targetNumber).pipe(
      switchMap((number) => this.businessNumbersQuery.selectByNumber(number)),
    ),
  );
  /** The business number that the client called, or that the user is calling from. */
  private readonly businessNumber = computed(() => ({
    displayName: this.call()?.target.displayName || this.ownBusinessNumber()?.label || '',
    number: this.targetNumber(),
  }));
  /**
   * Starts at 0, which is even, so the name is shown first.
   */
  private readonly textChanges = toSignal(intervalCounter(BN_TEXT_CHANGE_INTERVAL_IN_MS), {
    initialValue: 0,
  });
  protected readonly businessNumberText = computed(() => {
    const { displayName, number } = this.businessNumber();
    // Even counts show the name and odd counts the number. Without a name, the number stays in
    // place at every count.
    return this.textChanges() % 2 === 0 && displayName ? displayName : formatPhone(number);
  });
  protected readonly tooltip = computed(() => {
    const { displayName, number } = this.businessNumber();
    // The tooltip is built as HTML, so both values are escaped. Otherwise characters such as "<"
    // in a name would be read as markup. An empty name gives an empty string, which leaves only
    // the paragraph with the number.
    const name = displayName && `<p><b>${escapeHtml(displayName)}</b></p>`;
    return `${name}<p>${escapeHtml(number)}</p>`;
  });

  /**
   * Also false when the configuration has no voice rules. A waiting call is then shown as going to
   * voicemail.
   */
  private readonly willEndIfUnanswered = this.configStateQuery.selectSignal(
    (config) => config.getValue().voiceRules?.noAnswerAction === NoAnswerAction.Disconnect,
  );
  /**
   * Applies only to an incoming call that waits behind another one. A single incoming call gives
   * false, whatever the voice rules say.
   */
  protected readonly goesToVoicemail = computed(
    () => this.isCallWaiting() && !this.willEndIfUnanswered(),
  );
}
