import { inject, Service } from '@angular/core';
import { type Observable, of } from 'rxjs';
import { CampaignsQuery } from '../campaigns/campaigns.query';
import type { ReportColumnType } from './report.model';

/** Whether there is anything that a report could be grouped by. Only campaigns may be missing. */
@Service()
export class ColumnAvailabilityQuery {
  private readonly campaignsQuery = inject(CampaignsQuery);

  /** Emits undefined while it is not known. Campaigns that failed to load count as available. */
  selectAvailability(type: ReportColumnType | undefined): Observable<boolean | undefined> {
    if (type !== 'campaign' && type !== 'campaignExt') return of(true);
    return this.campaignsQuery.select(({ archived, firstLoad }) => {
      const hasCampaigns = this.campaignsQuery.getCount() > 0 || Object.keys(archived).length > 0;
      if (hasCampaigns || firstLoad === 'failed') return true;
      return firstLoad === 'running' ? undefined : false;
    });
  }
}
