import { Service } from '@angular/core';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { readOnChange } from '@core/store/read-on-change';
import type { IsoText } from '@core/utils/iso-text.model';
import type { SystemDispositionId } from '../dispositions/disposition.model';
import type { ArchivedCampaign, Campaign, CampaignMode } from './campaign.model';
import type { DefaultAssignments } from './campaigns-api.service';

export type CampaignNote = { value: string; date: IsoText };

export type CampaignsState = {
  /**
   * The state of the first load of all campaign data. `loading` covers only the list of campaigns.
   */
  firstLoad: 'running' | 'failed' | 'done';
  /** Deleted campaigns, by id. */
  archived: Record<string, ArchivedCampaign>;
  defaultAssignments: DefaultAssignments;
  /** Whether a campaign is being loaded or changed, by campaign id. */
  loadingById: Record<string, boolean>;
  /** Notes about clients. The keys are phone numbers without punctuation. */
  notes: Record<string, CampaignNote>;
  /** The system dispositions that can have a retry rule, by campaign mode. */
  configurableSystemDispositionsByMode: Record<CampaignMode, readonly SystemDispositionId[]>;
};

@Service()
export class CampaignsStore extends BaseEntityStore<Campaign, CampaignsState> {
  /** Emits true when no campaign is being loaded or changed. */
  readonly isStable$ = readOnChange(this.changes$, () => {
    const { loading, loadingById } = this.getValue();
    return !loading && !Object.values(loadingById).some(Boolean);
  });

  constructor() {
    super(
      {
        firstLoad: 'running',
        archived: {},
        defaultAssignments: {},
        loadingById: {},
        notes: {},
        configurableSystemDispositionsByMode: {
          Preview: [],
          Progressive: [],
          Predictive: [],
          Automatic: [],
        },
      },
      { name: 'campaigns', idKey: 'id' },
    );
  }

  /** Stores the campaigns, except those that were deleted while they were being requested. */
  put(campaigns: readonly Campaign[]): void {
    const { archived } = this.getValue();
    this.replaceMany(campaigns.filter(({ id }) => !archived[id]));
  }

  archive(campaigns: readonly ArchivedCampaign[]): void {
    const entries = campaigns.map((campaign) => [campaign.id, campaign]);
    this.remove(campaigns.map(({ id }) => id));
    this.update(({ archived }) => ({ archived: { ...archived, ...Object.fromEntries(entries) } }));
  }

  setLoadingById(id: string, isLoading: boolean): void {
    this.update(({ loadingById }) => ({ loadingById: { ...loadingById, [id]: isLoading } }));
  }
}
