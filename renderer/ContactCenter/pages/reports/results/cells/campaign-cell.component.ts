/*
 * Turns the campaign reference of a report row into something to show: from the store if possible,
 * then from a request to the backend, and finally from the name in the report. The effect in the
 * constructor starts the request, and `CampaignsLookup` puts the campaigns it receives into the
 * store, where `storedCampaign` picks them up. The template prefers `item`, then the skeleton,
 * then plain text.
 */
import { booleanAttribute, Component, computed, effect, inject, input } from '@angular/core';
import { CampaignItemComponent } from '@data/campaigns/campaign-item.component';
import type { CampaignItem } from '@data/campaigns/campaign-item.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { EMPTY_GUID } from '@data/interactions/request.model';
import type { CampaignReference } from '../result-value.model';
import { CampaignsLookup } from './campaigns-lookup';
import { EmptyMarkComponent } from './empty-mark.component';

/** Shows the campaign of a report row, even if the campaign was deleted. */
@Component({
  selector: 'app-campaign-cell',
  imports: [CampaignItemComponent, EmptyMarkComponent],
  template: `
    @if (item(); as item) {
      <app-campaign-item
        [item]="item"
        [wide]="wide()"
        [variant]="extended() ? 'extended' : 'default'"
      />
    } @else if (isLoading()) {
      <span class="skeleton-animation__light"></span>
    } @else {
      <!-- This condition is nested, because each top-level branch would add a node to every cell. -->
      @if (isNone()) {
        <app-empty-mark />
      } @else {
        {{ campaign().name || 'Unknown campaign' }}
      }
    }
  `,
  styleUrl: './skeleton-cell.scss',
})
export class CampaignCellComponent {
  readonly campaign = input.required<CampaignReference>();
  readonly wide = input(true, { transform: booleanAttribute });
  readonly extended = input(false, { transform: booleanAttribute });

  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly campaignsLookup = inject(CampaignsLookup);

  private readonly storedCampaign = this.campaignsQuery.selectSignal((campaigns) => {
    const { id } = this.campaign();
    // Archived campaigns are kept apart from the other entities, so both places must be checked
    // before a campaign counts as missing.
    return campaigns.getEntity(id) ?? campaigns.getValue().archived[id];
  });
  private readonly firstLoad = this.campaignsQuery.selectSignal(
    (campaigns) => campaigns.getValue().firstLoad,
  );
  /**
   * Waiting for the first load avoids requests for campaigns that the list is about to deliver.
   * `EMPTY_GUID` is excluded because there is no campaign to find.
   */
  private readonly needsLookup = computed(
    () => !this.storedCampaign() && this.firstLoad() === 'done' && !this.isNone(),
  );
  private readonly lookupResult = computed(() =>
    this.campaignsLookup.getResult(this.campaign().id),
  );
  /**
   * A failed lookup ends the loading state just like an answered one, so the cell doesn't keep its
   * skeleton forever.
   */
  protected readonly isLoading = computed(
    () => this.firstLoad() === 'running' || (this.needsLookup() && !this.lookupResult()),
  );
  protected readonly item = computed((): CampaignItem | null => {
    const storedCampaign = this.storedCampaign();
    if (storedCampaign) return storedCampaign;
    const { id, name } = this.campaign();
    // Without a name there is nothing to restore. A reference with only the id 'nameless'
    // therefore ends as “Unknown campaign” in the template.
    if (!name || this.isLoading()) return null;
    // A restored campaign is shown as deleted. After a failed request, this isn't certain.
    const isDeleted = this.isNone() || this.lookupResult() === 'answered';
    return isDeleted ? { id, name, isRestored: true } : null;
  });

  constructor() {
    effect(() => {
      // Calling this repeatedly is harmless, because the lookup ignores ids that it has already
      // requested. The effect doesn't read the result, so a failure doesn't trigger a retry here.
      // A cell created later asks again.
      if (this.needsLookup()) this.campaignsLookup.request(this.campaign().id);
    });
  }

  /** Whether the row is for calls that don't belong to a campaign. */
  protected isNone(): boolean {
    return this.campaign().id === EMPTY_GUID;
  }
}
