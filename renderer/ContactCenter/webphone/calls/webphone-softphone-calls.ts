/*
 * Turns the calls in the store into the supervision, the connected phone numbers and the wrap-up
 * that the SoftphoneCalls interface offers. The supervision and wrap-up streams filter the calls,
 * take the first match and emit null if there is none. Both build a new object on every change, so
 * they compare by content to avoid repeating an equal value.
 */
import { inject, Service } from '@angular/core';
import { deepEqual } from '@core/utils/object-utils.model';
import { getWrapUpTimeSecs } from '@data/campaigns/campaign-rules.model';
import type { Campaign } from '@data/campaigns/campaign.model';
import type { ActiveWrapUp, SoftphoneCalls, Supervision } from '@data/live-calls/softphone-calls';
import { distinctUntilChanged, map, of, switchMap } from 'rxjs';
import { isCallIdle, WebphoneCampaignCallUtils } from './call-rules.model';
import type { WebphoneCall } from './webphone-call.model';
import { WebphoneCallQuery } from './webphone-call.query';

@Service()
export class WebphoneSoftphoneCalls implements SoftphoneCalls {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);

  /**
   * Searches all calls rather than the active one, so a supervision stays reported while another
   * call is in front.
   */
  readonly supervision$ = this.webphoneCallQuery
    .selectAll({ filterBy: (call) => !!call.supervision.command && !isCallIdle(call) })
    .pipe(
      map(([call]) => (call ? toSupervision(call) : null)),
      distinctUntilChanged((before, after) => deepEqual(before, after)),
    );
  readonly connectedPhoneNumbers$ = this.webphoneCallQuery.selectConnectedPhoneNumbers();
  readonly wrapUp$ = this.webphoneCallQuery
    .selectAll({ filterBy: WebphoneCampaignCallUtils.isCampaignCallWrapUp })
    .pipe(
      switchMap(([call]) => {
        if (!call) return of(null);
        // When the matching calls change, switchMap drops this subscription, so the campaign of an
        // earlier call can't bring back its wrap-up.
        const campaign$ = this.webphoneCallQuery.selectCallCampaign(call.callid);
        return campaign$.pipe(map((campaign) => toWrapUp(call, campaign)));
      }),
      distinctUntilChanged((before, after) => deepEqual(before, after)),
    );
}

const toSupervision = ({ guid, supervision: { command } }: WebphoneCall): Supervision | null =>
  guid && command ? { guid, command } : null;

function toWrapUp({ idleDate }: WebphoneCall, campaign: Campaign | null): ActiveWrapUp | null {
  // The start needs the end time of the call and the length needs its campaign, so nothing is
  // reported until both are there.
  if (!idleDate || !campaign) return null;
  return { start: idleDate.toISOString(), timeInSec: getWrapUpTimeSecs(campaign) };
}
