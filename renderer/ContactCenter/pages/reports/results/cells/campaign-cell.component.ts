import { booleanAttribute, Component, computed, effect, inject, input } from '@angular/core';
import { CampaignItemComponent } from '@data/campaigns/campaign-item.component';
import type { CampaignItem } from '@data/campaigns/campaign-item.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { EMPTY_GUID } from '@data/interactions/request.model';
import { CampaignsLookup } from './campaigns-lookup';
import { EmptyMarkComponent } from './empty-mark.component';

/** Only analyses know the name that the campaign had. */
export type CampaignReference = { id: string; name?: string };

/** Shows the campaign of a row, also one that has been deleted since. */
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
      <!-- Within this branch, so that it costs the other cells nothing. -->
      @if (isNone()) {
        <app-empty-mark />
      } @else {
        Unknown campaign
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

  private readonly known = this.campaignsQuery.selectSignal((campaigns) => {
    const { id } = this.campaign();
    return campaigns.getEntity(id) ?? campaigns.getValue().archived[id];
  });
  private readonly firstLoad = this.campaignsQuery.selectSignal(
    (campaigns) => campaigns.getValue().firstLoad,
  );
  private readonly isAskedFor = computed(
    () => !this.known() && this.firstLoad() === 'done' && !this.isNone(),
  );
  protected readonly isLoading = computed(
    () =>
      this.firstLoad() === 'running' ||
      (this.isAskedFor() && !this.campaignsLookup.isAnswered(this.campaign().id)),
  );
  protected readonly item = computed((): CampaignItem | null => {
    const { id, name } = this.campaign();
    const former = name && !this.isLoading() ? ({ id, name, isRestored: true } as const) : null;
    return this.known() ?? former;
  });

  constructor() {
    effect(() => {
      if (this.isAskedFor()) this.campaignsLookup.ask(this.campaign().id);
    });
  }

  /** Whether the calls of the row belong to no campaign. */
  protected isNone(): boolean {
    return this.campaign().id === EMPTY_GUID;
  }
}
