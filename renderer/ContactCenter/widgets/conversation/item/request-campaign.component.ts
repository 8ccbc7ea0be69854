/*
 * Wraps a campaign badge in a hover menu and hands the menu a template that draws the campaign's
 * details from the component's single input.
 */
import { Component, input } from '@angular/core';
import type { RequestCampaign } from '@data/communications/communication-request.model';
import { CampaignBadgeComponent } from '@ui-kit/badges/campaign-badge.component';
import { HoverMenuComponent } from '@ui-kit/menus/hover-menu.component';
import { CampaignInformationComponent } from './campaign-information.component';

/** A badge that marks campaign calls. Shows information about the campaign on hover. */
@Component({
  selector: 'app-request-campaign',
  imports: [CampaignBadgeComponent, CampaignInformationComponent, HoverMenuComponent],
  template: `
    <app-hover-menu label="Campaign" panel="reset" [content]="information">
      <app-campaign-badge />
    </app-hover-menu>
    <ng-template #information>
      @if (campaign(); as campaign) {
        <app-campaign-information [campaign]="campaign" />
      }
    </ng-template>
  `,
  styles: `
    :host {
      display: flex;
    }
  `,
})
export class RequestCampaignComponent {
  readonly campaign = input<RequestCampaign>();
}
