/*
 * Assembles one softphone card from its item state, its call, the business numbers, the
 * configuration and the user's presence. These sources are read as signals: layout passes them to
 * layOutItem to choose the visible views, while frame ranks supervision, automatic answering and
 * the outbound-only presence to pick the host's frame class. Hover and Escape go back through
 * WebphoneItemStateService, which also receives the callid input. The providers are declared on
 * the component, so each card has its own instances of them.
 */
import { Component, computed, effect, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { SETTINGS_PATH } from '@core/routing/user-paths';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import { ActiveStatusesQuery } from '@data/statuses/active-statuses.query';
import { ClickGuardDirective } from '@ui-kit/directives/click-guard.directive';
import { IconInfoComponent } from '@ui-kit/icons/icons.component';
import { map, of, switchMap } from 'rxjs';
import { isAutoAnswerCall, wasAnswered } from '../../calls/call-rules.model';
import { WebphoneCallQuery } from '../../calls/webphone-call.query';
import { WebphoneBusinessNumberEmptyComponent } from '../business-number/webphone-business-number-empty.component';
import { WebphoneBusinessNumberComponent } from '../business-number/webphone-business-number.component';
import { WebphoneEmergencyComponent } from '../business-number/webphone-emergency.component';
import { WebphoneDialpadComponent } from '../dialpad/webphone-dialpad.component';
import { WebphoneDisplayComponent } from '../display/webphone-display.component';
import { countDown } from '../item-state/countdown';
import { WebphoneItemStateActualizer } from '../item-state/webphone-item-state.actualizer';
import { WebphoneItemStateService } from '../item-state/webphone-item-state.service';
import { WebphoneItemThirdPartyListener } from '../item-state/webphone-item-third-party.listener';
import { webphoneItemProviders } from '../item-state/webphone-item.providers';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { WebphoneSettingsScreenComponent } from '../settings/webphone-settings-screen.component';
import { WebphoneSettingsComponent } from '../settings/webphone-settings.component';
import { getButtonLayout, getCardLabel } from './call-view.model';
import { layOutItem } from './item-layout.model';
import { getSupervisionNotices } from './supervision-notices.model';
import { WebphoneCallComponent } from './webphone-call.component';
import { WebphoneChevronComponent } from './webphone-chevron.component';

/** A softphone card. Shows a call, or lets the user dial if there is no call. */
@Component({
  selector: 'app-webphone-item',
  imports: [
    ClickGuardDirective,
    IconInfoComponent,
    RouterLink,
    WebphoneBusinessNumberComponent,
    WebphoneBusinessNumberEmptyComponent,
    WebphoneCallComponent,
    WebphoneChevronComponent,
    WebphoneDialpadComponent,
    WebphoneDisplayComponent,
    WebphoneEmergencyComponent,
    WebphoneSettingsComponent,
    WebphoneSettingsScreenComponent,
  ],
  providers: webphoneItemProviders,
  templateUrl: './webphone-item.component.html',
  styleUrl: './webphone-item.component.scss',
  host: {
    class: 'dark',
    role: 'group',
    tabindex: '-1',
    '[attr.aria-label]': 'name()',
    '[class.item-large]': 'isLarge()',
    '[class]': `'frame-' + frame()`,
    '(mouseenter)': 'webphoneItemService.updateHoverState(true)',
    '(mouseleave)': 'webphoneItemService.updateHoverState(false)',
    '(keydown.escape)': 'closeInnermost()',
  },
})
export class WebphoneItemComponent {
  /** Null for the idle card. */
  readonly callid = input<string | null>(null);

  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  /**
   * Not private, because the host bindings for mouseenter and mouseleave call it.
   */
  protected readonly webphoneItemService = inject(WebphoneItemStateService);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly businessNumbersQuery = inject(BusinessNumbersQuery);
  private readonly activeStatusesQuery = inject(ActiveStatusesQuery);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  protected readonly settingsPath = inject(SETTINGS_PATH);

  readonly isLarge = computed(() => this.webphoneItemQuery.item().state === 'large');
  /** The number that the user is typing in the dial pad. */
  readonly phoneNumber = computed(() => this.webphoneItemQuery.item().phoneNumber);

  protected readonly call = this.webphoneItemQuery.call;
  protected readonly name = computed(() => getCardLabel(this.call()));
  /**
   * Starts as true, so that a small idle card shows the placeholder until the first value arrives.
   */
  protected readonly isLoading = toSignal(this.webphoneItemQuery.webphoneLoading$, {
    initialValue: true,
  });
  private readonly hasManyCalls = inject(WebphoneCallQuery).selectSignal(
    (calls) => calls.getCount() > 1,
  );
  protected readonly isInFront = this.webphoneItemQuery.isInFront;

  /** Null until the numbers have loaded. An empty list means that the user has no numbers. */
  private readonly numbers = this.businessNumbersQuery.selectSignal((numbers) =>
    numbers.getHasCache() ? numbers.getAll() : null,
  );
  /**
   * Falls back to true until the numbers have loaded, so that the notice about numbers doesn't
   * appear too early. A loaded, empty list gives false, because no number matches.
   */
  protected readonly hasNumbersForClientCalls = computed(
    () => this.numbers()?.some(({ mayCall }) => mayCall) ?? true,
  );
  /**
   * While the configuration has no webPhoneSettings, the address counts as not required and
   * doesn't hide the dial pad.
   */
  private readonly isEmergencyAddressRequired = this.configStateQuery.selectSignal(
    (config) => config.getValue().webPhoneSettings?.isEmergencyAddressRequired ?? false,
  );
  /**
   * For hasNumbers, null numbers give undefined, which differs from 0, so numbers that are still
   * loading count as present. Only a loaded, empty list gives false, which removes the dial pad
   * and the bottom bar from the idle card.
   */
  protected readonly layout = computed(() => {
    const { state, settingsState, callState } = this.webphoneItemQuery.item();
    return layOutItem({
      state,
      settingsState,
      callState,
      hasCall: !!this.call(),
      isLoading: this.isLoading(),
      isEmergencyAddressRequired: this.isEmergencyAddressRequired(),
      hasNumbers: this.numbers()?.length !== 0,
      hasNumbersForClientCalls: this.hasNumbersForClientCalls(),
    });
  });

  protected readonly supervisionNotices = computed(() => {
    const call = this.call();
    return call && getSupervisionNotices(call);
  });
  /**
   * When the user changes, switchMap drops the previous subscription, so a late status of the
   * former user can't replace the current one.
   */
  private readonly presence = toSignal(
    this.configStateQuery.$userGuid.pipe(
      switchMap((userGuid) => this.activeStatusesQuery.selectMainPresence(userGuid)),
    ),
  );
  /**
   * Limited to the front card without a call, so that a stack of cards doesn't repeat the notice.
   */
  protected readonly isOutboundOnly = computed(
    () => this.presence() === 'outboundCallsOnly' && this.isInFront() && !this.call(),
  );
  /**
   * When the call will be answered automatically. This is a timestamp in ms, because a new `Date`
   * with the same time would count as a change.
   */
  private readonly autoAnswerAt = computed(() => {
    const call = this.call();
    // Becomes null as soon as the call is answered, which also ends the countdown below.
    if (!call || !isAutoAnswerCall(call) || wasAnswered(call)) return null;
    // A call that rang at 12:00:00 with autoAnswerSecs of 5 gives the timestamp of 12:00:05.
    // Without a number of seconds, the ring time itself is used.
    return call.ringDate.getTime() + (call.autoAnswerSecs ?? 0) * 1000;
  });
  /**
   * A new end time makes switchMap cancel the running countdown, so two never run at once. Seconds
   * are rounded down: 2999 ms left gives 2, and anything from 999 ms down to 0 gives 0. Null is
   * passed on separately, because dividing it would yield 0 and look like a countdown that has run
   * out.
   */
  protected readonly autoAnswerSecsLeft = toSignal(
    toObservable(this.autoAnswerAt).pipe(
      switchMap((end) => (end === null ? of(null) : countDown(new Date(end)))),
      map((leftMs) => (leftMs === null ? null : Math.floor(leftMs / 1000))),
    ),
    { initialValue: null },
  );

  /**
   * The order of the checks is the priority: a call that is both intercepted and coached gets
   * 'warn'. 'neutral' can't compete with the other frames, because isOutboundOnly requires that
   * there is no call.
   */
  protected readonly frame = computed(() => {
    const { barge, coach, intercept } = this.supervisionNotices() ?? {};
    if (intercept) return 'warn';
    if (barge || coach || this.autoAnswerAt() !== null) return 'accent';
    return this.isOutboundOnly() ? 'neutral' : 'none';
  });
  /**
   * Relies on every notice having a frame. A new kind of notice must also be added to frame, or
   * this stays false for it.
   */
  protected readonly hasNotices = computed(() => this.frame() !== 'none');
  protected readonly buttonLayout = computed(() =>
    getButtonLayout(this.call(), this.hasManyCalls()),
  );
  /**
   * The number of notices about supervisors. Each notice moves the buttons, so the card briefly
   * ignores clicks when the number changes.
   */
  protected readonly supervisionNoticeCount = computed(
    () => Object.values(this.supervisionNotices() ?? {}).filter(Boolean).length,
  );

  constructor() {
    // Inputs aren't set yet when the constructor runs, so the id is forwarded in an effect. The
    // effect also runs again if the card receives another callid.
    effect(() => this.webphoneItemService.updateCallid(this.callid()));
    // Injecting these two is what makes Angular create them. Their instances aren't used here, but
    // without these lines nothing in this class would start them.
    inject(WebphoneItemStateActualizer);
    inject(WebphoneItemThirdPartyListener);
  }

  protected reportModify(): void {
    this.analyticsService.sendEvent(
      'WebphoneOutboundCallsOnly_Warning',
      this.analyticsScreen.value,
    );
  }

  /**
   * Clears the typed number. If there is none, closes the settings or collapses the card. Campaign
   * details stay open.
   */
  protected closeInnermost(): void {
    // Each key press undoes one layer. A large card with visible settings and a typed number takes
    // three presses: the first clears the number, the second hides the settings, the third
    // collapses the card.
    const { phoneNumber, settingsState, state, callState } = this.webphoneItemQuery.item();
    // Comes before the other checks, so a typed number is also kept while the campaign details are
    // open.
    if (callState === 'campaign') return;
    if (phoneNumber) this.webphoneItemService.updatePhoneNumber('');
    else if (settingsState === 'visible') this.webphoneItemService.updateSettingsState('hidden');
    else if (state === 'large') this.webphoneItemService.updateState('small');
  }
}
