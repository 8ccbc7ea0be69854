/*
 * Emits the start and length of the wrap-up for the first campaign call in that phase, or null
 * when there is none. Each change to the matching calls selects the campaign again, and a result
 * with the same content as the last one is dropped.
 */
import { inject, Service } from '@angular/core';
import { deepEqual } from '@core/utils/object-utils.model';
import { getWrapUpTimeSecs } from '@data/campaigns/campaign-rules.model';
import type { Campaign } from '@data/campaigns/campaign.model';
import type { ActiveWrapUp, SoftphoneWrapUp } from '@data/statuses/softphone-wrap-up';
import { distinctUntilChanged, map, of, switchMap } from 'rxjs';
import { WebphoneCampaignCallUtils } from './call-rules.model';
import type { WebphoneCall } from './webphone-call.model';
import { WebphoneCallQuery } from './webphone-call.query';

/** The statuses show the user in wrap-up as long as a campaign call waits for its outcome. */
@Service()
export class WebphoneWrapUp implements SoftphoneWrapUp {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);

  readonly active$ = this.webphoneCallQuery
    .selectAll({ filterBy: WebphoneCampaignCallUtils.isCampaignCallWrapUp })
    .pipe(
      switchMap(([call]) => {
        if (!call) return of(null);
        // The length comes from the campaign, so the result is worked out again whenever this
        // stream emits, even if the call stays the same.
        const campaign$ = this.webphoneCallQuery.selectCallCampaign(call.callid);
        return campaign$.pipe(map((campaign) => toWrapUp(call, campaign)));
      }),
      distinctUntilChanged((before, after) => deepEqual(before, after)),
    );
}

function toWrapUp({ idleDate }: WebphoneCall, campaign: Campaign | null): ActiveWrapUp | null {
  if (!idleDate || !campaign) return null;
  // The length isn't added to the start: a call that ended at 10:05:00 with 90 seconds gives that
  // time and 90.
  return { start: idleDate.toISOString(), timeInSec: getWrapUpTimeSecs(campaign) };
}
