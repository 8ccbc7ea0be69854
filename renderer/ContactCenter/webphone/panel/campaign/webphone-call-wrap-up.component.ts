/*
 * Shows a confirm button with the remaining wrap-up time and passes the confirmation to the
 * campaign controller. The countdown and the disabled state are separate: the first depends on the
 * idle date and the campaign's wrap-up time, the second on whether an outcome is still missing.
 * Reaching 0 triggers nothing here.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { addMilliseconds } from '@core/utils/date-utils.model';
import { filterDefined } from '@core/utils/stream-operators.model';
import { MS_IN_SECOND } from '@core/utils/time-units.model';
import {
  countDispositionAssignments,
  getWrapUpTimeSecs,
} from '@data/campaigns/campaign-rules.model';
import { combineLatest, map, skipWhile, switchMap, take } from 'rxjs';
import { WebphoneCampaignController } from '../../controllers/webphone-campaign.controller';
import { logFailure } from '../../state/webphone-error.model';
import { countDown } from '../item-state/countdown';
import { WebphoneItemQuery } from '../item-state/webphone-item.query';
import { WebphoneCountdownComponent } from './webphone-countdown.component';

/** Button that ends the wrap-up of a campaign call before its time runs out. */
@Component({
  selector: 'app-webphone-call-wrap-up',
  imports: [WebphoneCountdownComponent],
  template: `
    <button type="button" class="secondary" [disabled]="confirmDisabled()" (click)="confirm()">
      Confirm
      @let timeMs = wrapUpTimeMs();
      @if (timeMs !== undefined) {
        <app-webphone-countdown [timeMs]="timeMs" />
      }
    </button>
  `,
})
export class WebphoneCallWrapUpComponent {
  private readonly webphoneItemQuery = inject(WebphoneItemQuery);
  private readonly webphoneCampaignController = inject(WebphoneCampaignController);

  /**
   * Follows later updates of the campaign, unlike the countdown below, which takes the first
   * campaign it gets.
   */
  private readonly campaign = toSignal(this.webphoneItemQuery.selectCallCampaign());
  /**
   * Starts once both the idle date and the campaign are known, and keeps that first pair. Example:
   * with 30 seconds of wrap-up, the end is idleDate plus 30 * 1000 ms. Undefined until a value
   * other than 0 arrives, so the button then has no countdown.
   */
  protected readonly wrapUpTimeMs = toSignal(
    combineLatest([
      this.webphoneItemQuery.selectCall().pipe(
        map((call) => call?.idleDate),
        filterDefined(),
        take(1),
      ),
      this.webphoneItemQuery.selectCallCampaign().pipe(filterDefined(), take(1)),
    ]).pipe(
      switchMap(([idleDate, campaign]) =>
        countDown(addMilliseconds(idleDate, getWrapUpTimeSecs(campaign) * MS_IN_SECOND)),
      ),
      skipWhile((timeMs) => timeMs === 0), // There is no time limit, or no time is left
    ),
  );
  /** True if the campaign requires an outcome and the agent hasn't chosen one yet. */
  protected readonly confirmDisabled = computed(() => {
    const campaign = this.campaign();
    // The button is enabled while the campaign is still unknown and as soon as the call has a
    // disposition.
    if (!campaign || this.webphoneItemQuery.call()?.campaign?.dispositionId) return false;
    // Only outcomes meant for agents count. With 0 of them there is nothing to choose, so
    // confirming is possible at once.
    return countDispositionAssignments(campaign, { onlyAgentDispositions: true }) > 0;
  });

  protected confirm(): void {
    const { callid } = this.webphoneItemQuery;
    if (!callid) throw new Error('[WebphoneCallWrapUpComponent.Confirm]: Callid is undefined');
    void logFailure(this.webphoneCampaignController.confirmCall(callid));
  }
}
