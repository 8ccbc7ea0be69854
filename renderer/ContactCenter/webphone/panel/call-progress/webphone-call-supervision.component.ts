/*
 * Draws one button for each supervision mode and sends the chosen mode to the call methods
 * controller. The current mode comes from the call itself and marks the selected button, so the
 * component keeps no selection of its own. Buttons are disabled by the state of the connection and
 * the call, and coaching also by the live calls of the company. A click first passes the checks in
 * changeCommand, is then reported to analytics, and finally becomes a request for the call.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { superviseModeToEvent } from '@core/analytics/analytics-names.model';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import type { SessionSupervisionMode } from '@core/realtime/interaction-event.model';
import { isCoachedByOther } from '@data/live-calls/live-call.model';
import { RealtimeInteractionsQuery } from '@data/live-calls/realtime-interactions.query';
import {
  IconBargeInComponent,
  IconSpyComponent,
  IconWhisperComponent,
} from '@data/people/users-icons.component';
import { RoundButtonComponent } from '@ui-kit/buttons/round-button.component';
import { WebphoneCallMethodsController } from '../../controllers/webphone-call-methods.controller';
import { logFailure } from '../../state/webphone-error.model';
import { WebphoneSignalStore } from '../../state/webphone-signal.store';
import { FootLabelDirective } from '../buttons/foot-label.directive';
import { IconInterceptComponent } from '../icons/webphone-icons.component';
import { WebphoneAnalyticsUtils } from '../item-state/webphone-analytics.model';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';

/**
 * Buttons that let a supervisor change the supervision mode. This is a separate component, because
 * it needs the company's live calls, which aren't loaded for ordinary calls.
 */
@Component({
  selector: 'app-webphone-call-supervision',
  imports: [
    FootLabelDirective,
    IconBargeInComponent,
    IconInterceptComponent,
    IconSpyComponent,
    IconWhisperComponent,
    RoundButtonComponent,
  ],
  template: `
    @for (mode of modes; track mode.command) {
      <button
        app-round-button
        dark
        type="button"
        [appFootLabel]="mode.label"
        [disabled]="isBlocked() || (mode.command === 'Whisper' && isCoached())"
        [selected]="mode.command === command()"
        [size]="32"
        (click)="changeCommand(mode.command)"
      >
        @switch (mode.command) {
          @case ('Spy') {
            <app-icon-spy icon />
          }
          @case ('Whisper') {
            <app-icon-whisper icon />
          }
          @case ('BargeIn') {
            <app-icon-barge-in icon />
          }
          @case ('Intercept') {
            <app-icon-intercept icon />
          }
        }
      </button>
    }
  `,
})
export class WebphoneCallSupervisionComponent {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly hasLine = inject(WebphoneSignalStore).connected;
  /**
   * Undefined until the stream emits for the first time. Until then isCoached is false and doesn't
   * disable the Coach button.
   */
  private readonly liveCalls = toSignal(
    inject(RealtimeInteractionsQuery).connectedCallsWithoutInternal$,
  );

  /**
   * The order here is the order of the buttons. Each command also needs a case in the template's
   * switch, as a button without one has no icon.
   */
  protected readonly modes: readonly { command: SessionSupervisionMode; label: string }[] = [
    { command: 'Spy', label: 'Listen' },
    { command: 'Whisper', label: 'Coach' },
    { command: 'BargeIn', label: 'Barge' },
    { command: 'Intercept', label: 'Intercept' },
  ];
  /**
   * Undefined without a call, so that no button is shown as selected.
   */
  protected readonly command = computed(() => this.webphoneItemQuery.call()?.supervision.command);
  /**
   * Blocks all modes at once, when the connection is lost or while the call is on hold.
   */
  protected readonly isBlocked = computed(
    () => !this.hasLine() || !!this.webphoneItemQuery.call()?.isHold,
  );
  /**
   * Finds the live call whose requestGuid equals the guid of the softphone's call. If none
   * matches, the result is false. The user's own guid is passed along so that the check can tell
   * the user from another coach.
   */
  protected readonly isCoached = computed(() => {
    const guid = this.webphoneItemQuery.call()?.guid;
    const currentUserGuid = this.configStateQuery.getValue().profile?.userGuid;
    const liveCall = this.liveCalls()?.find(({ requestGuid }) => requestGuid === guid);
    return !!liveCall && isCoachedByOther(liveCall, currentUserGuid);
  });

  protected changeCommand(command: SessionSupervisionMode): void {
    const call = this.webphoneItemQuery.call();
    // The guid identifies the call to supervise, so nothing can be requested without it. Choosing
    // the mode that is already set ends here too, with neither an analytics event nor a request.
    if (!call?.guid || call.supervision.command === command) return;
    // Runs before the request, so the event counts the choice of a mode and not its success.
    this.trackModeChange(command, call.origin);
    const change = this.webphoneCallMethodsController.superviseCall({
      command,
      guid: call.guid,
      businessNumber: call.target.number,
      telNodeId: call.telNodeId ?? '',
    });
    // The result isn't awaited. The selected button changes once the call in the store has the new
    // command.
    void logFailure(change);
  }

  private trackModeChange(command: SessionSupervisionMode, origin: string | null): void {
    const event = superviseModeToEvent(command);
    // Skips modes without an event name and calls without an origin, as the call type is derived
    // from the origin. This only drops the report, and the mode change goes on.
    if (!event || !origin) return;
    // The suffix is added to the name of the mode's event: a name 'X' is sent as 'X_WP'.
    this.analyticsService.sendEvent(`${event}_WP`, this.analyticsScreen.value, {
      'Call type': WebphoneAnalyticsUtils.mapCallType(origin),
    });
  }
}
