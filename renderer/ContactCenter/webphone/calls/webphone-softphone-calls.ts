import { inject, Service } from '@angular/core';
import { deepEqual } from '@core/utils/object-utils.model';
import { getWrapUpTimeSecs } from '@data/campaigns/campaign-rules.model';
import type { Campaign } from '@data/campaigns/campaign.model';
import type { ActiveWrapUp, PreviousCall, SoftphoneCalls } from '@data/live-calls/softphone-calls';
import { distinctUntilChanged, map, of, switchMap } from 'rxjs';
import { WebphoneCampaignCallUtils } from './call-rules.model';
import type { WebphoneCall } from './webphone-call.model';
import { WebphoneCallQuery } from './webphone-call.query';

@Service()
export class WebphoneSoftphoneCalls implements SoftphoneCalls {
  private readonly webphoneCallQuery = inject(WebphoneCallQuery);

  readonly supervisionMode$ = this.webphoneCallQuery.selectActive().pipe(
    map((call) => call?.supervision.command ?? null),
    distinctUntilChanged(),
  );
  readonly previousCall$ = this.webphoneCallQuery
    .selectPreviousCall()
    .pipe(map((call) => call && toPreviousCall(call)));
  readonly connectedPhoneNumbers$ = this.webphoneCallQuery.selectConnectedPhoneNumbers();
  readonly wrapUp$ = this.webphoneCallQuery
    .selectAll({ filterBy: WebphoneCampaignCallUtils.isCampaignCallWrapUp })
    .pipe(
      switchMap(([call]) => {
        if (!call) return of(null);
        const campaign$ = this.webphoneCallQuery.selectCallCampaign(call.callid);
        return campaign$.pipe(map((campaign) => toWrapUp(call, campaign)));
      }),
      distinctUntilChanged((before, after) => deepEqual(before, after)),
    );
}

const toPreviousCall = ({ guid, idleDate, idleReason }: WebphoneCall): PreviousCall => ({
  guid: guid ?? '',
  hasEnded: !!idleDate,
  idleReason: idleReason?.name,
});

function toWrapUp({ idleDate }: WebphoneCall, campaign: Campaign | null): ActiveWrapUp | null {
  if (!idleDate || !campaign) return null;
  return { start: idleDate.toISOString(), timeInSec: getWrapUpTimeSecs(campaign) };
}
