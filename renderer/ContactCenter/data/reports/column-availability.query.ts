import { inject, Service } from '@angular/core';
import { type Observable, of } from 'rxjs';
import { CampaignsQuery } from '../campaigns/campaigns.query';
import type { ReportColumnType } from './report.model';

/**
 * Determines which columns a report can show. Campaign columns are unavailable if the tenant has no
 * campaigns, not even deleted ones.
 */
@Service()
export class ColumnAvailabilityQuery {
  private readonly campaignsQuery = inject(CampaignsQuery);

  /**
   * Emits whether the column is available. Emits undefined while the campaigns are loading, and
   * true if they fail to load.
   */
  selectAvailability(type: ReportColumnType | undefined): Observable<boolean | undefined> {
    if (type !== 'campaign' && type !== 'campaignExt') return of(true);
    return this.campaignsQuery.select(({ archived, firstLoad }) => {
      const hasCampaigns = this.campaignsQuery.getCount() > 0 || Object.keys(archived).length > 0;
      if (hasCampaigns) return true;
      if (firstLoad === 'running') return undefined;
      const mayHaveCampaigns = firstLoad === 'failed';
      return mayHaveCampaigns;
    });
  }
}
