/*
 * Brings the edited campaign up to date and records it in the editor store, together with its id,
 * as the version from before the edit. That version later serves as the base for telling the
 * user's changes from a colleague's.
 */
import { inject, Service } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { PowerDialerRouteTokens } from '@core/routing/power-dialer-route-tokens';
import { type LoadOptions, runLoad } from '@core/store/run-load';
import { assertDefined } from '@core/utils/value-utils.model';
import { CampaignsLoader } from '@data/campaigns/campaigns-loader';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { CampaignEditorStore } from './campaign-editor.store';

/** Loads the campaign whose id is in the URL. */
@Service({ autoProvided: false })
export class CampaignEditorInitializer {
  private readonly campaignEditorStore = inject(CampaignEditorStore);
  private readonly campaignsLoader = inject(CampaignsLoader);
  private readonly campaignsQuery = inject(CampaignsQuery);
  /**
   * Read once from the snapshot, so an instance stays with one campaign. A different id needs a
   * new instance.
   */
  private readonly campaignId = assertDefined(
    inject(ActivatedRoute).snapshot.paramMap.get(PowerDialerRouteTokens.id),
  );

  init(options?: LoadOptions): Promise<boolean> {
    // The id is stored even if the campaign isn't found. `CampaignEditorQuery` can then tell a
    // missing campaign (id set, no entity) from one that is still loading (id null).
    const storeCampaign = () =>
      this.campaignEditorStore.update({
        editedCampaignId: this.campaignId,
        campaignBeforeEdit: this.campaignsQuery.getEntity(this.campaignId) ?? null,
      });
    return runLoad(this.campaignEditorStore, () => this.load(), storeCampaign, options);
  }

  /** Reloads the campaign, because the cached version may be outdated. */
  private async load(): Promise<void> {
    await this.campaignsQuery.whenComplete();
    await this.campaignsLoader.refresh(this.campaignId);
  }
}
