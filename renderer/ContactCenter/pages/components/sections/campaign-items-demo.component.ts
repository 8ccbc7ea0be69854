/*
 * Shows a badge for each listed campaign state, then each sample campaign in three forms: default,
 * wide, and wide with the extended variant. The grid has three columns to match, so a campaign
 * fills exactly one row; a fourth form would need a fourth column.
 */
import { Component } from '@angular/core';
import { CampaignItemComponent } from '@data/campaigns/campaign-item.component';
import type { CampaignItem } from '@data/campaigns/campaign-item.model';
import { CampaignStateComponent } from '@data/campaigns/campaign-state.component';
import type { CampaignState } from '@data/campaigns/campaign.model';

/**
 * Tracked by value in the template, so a state may appear here once only.
 */
const states: CampaignState[] = [
  'Draft',
  'Incomplete',
  'Scheduled',
  'Ready',
  'Running',
  'Paused',
  'Completed',
  'Expired',
  'Preparing',
  'Archived',
];
const whenArchived = '2026-03-01T10:00:00Z';
/**
 * Ids serve as track keys and must differ. The last entry has neither mode nor whenArchived, which
 * shows how an item copes with little more than a name.
 */
const items: CampaignItem[] = [
  { id: 'archived', name: 'Winter tune-up', mode: 'Preview', whenArchived },
  {
    id: 'long',
    name: 'A campaign with a very long name that is cut',
    mode: 'Predictive',
    whenArchived,
  },
  { id: 'restored', name: 'Only its name is left', isRestored: true },
];

@Component({
  selector: 'app-campaign-items-demo',
  imports: [CampaignItemComponent, CampaignStateComponent],
  template: `
    <h2>Campaigns</h2>
    <div class="demo-panel light">
      @for (state of states; track state) {
        <app-campaign-state [state]="state" />
      }
    </div>
    <div class="demo-panel light items">
      @for (item of items; track item.id) {
        <app-campaign-item [item]="item" />
        <app-campaign-item wide [item]="item" />
        <app-campaign-item wide variant="extended" [item]="item" />
      }
    </div>
  `,
  styles: `
    .items {
      display: grid;
      grid-template-columns: repeat(3, 260px);
    }
  `,
})
export class CampaignItemsDemoComponent {
  protected readonly states = states;
  protected readonly items = items;
}
