/*
 * Offers a skip and a call button for a campaign call, with a countdown between them while a limit
 * is running. The countdown ends at the call's ring date plus the preview time: with 20 seconds,
 * that is ringDate plus 20 * 1000 ms. The call is taken only once, but a changed preview time
 * restarts the countdown through switchMap, still measured from the same ring date. Leading zeros
 * are skipped, so without a limit no countdown appears, whereas a countdown that was running may
 * reach 0 and stay visible.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { addMilliseconds } from '@core/utils/date-utils.model';
import { filterDefined } from '@core/utils/stream-operators.model';
import { MS_IN_SECOND } from '@core/utils/time-units.model';
import { IconHangUpComponent, IconPhoneComponent } from '@ui-kit/icons/icons.component';
import { combineLatest, distinctUntilChanged, map, skipWhile, switchMap, take } from 'rxjs';
import { WaitingCallController } from '../../controllers/waiting-call.controller';
import { WebphoneCallMethodsController } from '../../controllers/webphone-call-methods.controller';
import { logFailure } from '../../state/webphone-error.model';
import { CallButtonComponent } from '../buttons/call-button.component';
import { countDown } from '../item-state/countdown';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { WebphoneCountdownComponent } from './webphone-countdown.component';

/** Preview of a campaign call, in which the agent decides whether to call the client. */
@Component({
  selector: 'app-webphone-call-campaign',
  imports: [
    CallButtonComponent,
    IconHangUpComponent,
    IconPhoneComponent,
    WebphoneCountdownComponent,
  ],
  template: `
    <button app-call-button="end" aria-label="Skip" (click)="hangup()">
      <app-icon-hang-up type="filled" />
    </button>
    @let timeMs = previewTimeMs();
    @if (timeMs !== undefined) {
      <app-webphone-countdown [timeMs]="timeMs" />
    }
    <button app-call-button="answer" aria-label="Call" (click)="accept()">
      <app-icon-phone type="filled" />
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
    app-webphone-countdown {
      font: 600 24px/32px var(--font-family-primary);
    }
  `,
})
export class WebphoneCallCampaignComponent {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneCallMethodsController = inject(WebphoneCallMethodsController);
  private readonly waitingCallController = inject(WaitingCallController);

  /**
   * The time left to decide. At 0 the preview stays open, because the dialer doesn't withdraw the
   * call.
   */
  protected readonly previewTimeMs = toSignal(
    combineLatest([
      this.webphoneItemQuery.selectCall().pipe(filterDefined(), take(1)),
      // Use the latest campaign data. The campaign is reloaded when the call arrives, because a
      // colleague may have changed the preview time.
      this.webphoneItemQuery.selectCallCampaign().pipe(
        filterDefined(),
        map(({ dialerSettings }) => dialerSettings.previewDialingSettings?.previewTimeSecs ?? 0),
        distinctUntilChanged(),
      ),
    ]).pipe(
      switchMap(([{ ringDate }, seconds]) =>
        countDown(addMilliseconds(ringDate, seconds * MS_IN_SECOND)),
      ),
      skipWhile((timeMs) => timeMs === 0), // There is no time limit, or no time is left
    ),
  );

  protected accept(): void {
    // Throws before the promise exists, so a missing callid surfaces as an error of the click
    // handler and doesn't pass through logFailure.
    const callid = this.getCallid('Accept');
    // Goes through the waiting call controller and not the call methods controller that hangup
    // uses, because answering also has to deal with a call that may be in progress.
    void logFailure(this.waitingCallController.holdAndAnswer({ callid }));
  }

  protected hangup(): void {
    const callid = this.getCallid('Hangup');
    // Skipping the client is an ordinary hangup of the preview call, without further options.
    void logFailure(this.webphoneCallMethodsController.hangup({ callid }));
  }

  /**
   * Reads the callid at the moment of the click, so the action applies to the call that the item
   * shows then. The operation only serves the message: 'Accept' gives
   * "[WebphoneCallCampaignComponent.Accept]: Callid is null".
   */
  private getCallid(operation: string): string {
    const { callid } = this.webphoneItemQuery;
    if (callid) return callid;
    throw new Error(`[WebphoneCallCampaignComponent.${operation}]: Callid is null`);
  }
}
