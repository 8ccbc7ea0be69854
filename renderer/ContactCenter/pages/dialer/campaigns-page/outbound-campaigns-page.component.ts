/*
 * Hosts the campaigns view inside the softphone page and connects it to the router. Creating and
 * editing both lead to the same editor route with the campaign's id, and a query parameter marks a
 * new campaign.
 */
import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import {
  CAMPAIGN_PAGE_PATH,
  PowerDialerRouteTokens,
} from '@core/routing/power-dialer-route-tokens';
import { SoftphonePageComponent } from '@widgets/softphone-page/softphone-page.component';
import { CampaignToastsService } from '../campaign-toasts.service';
import { localPresenceProviders } from '../local-presence/local-presence.service';
import { CampaignsComponent } from './campaigns.component';

@Component({
  selector: 'app-outbound-campaigns-page',
  imports: [CampaignsComponent, SoftphonePageComponent],
  providers: [localPresenceProviders],
  template: `
    <app-softphone-page screen="Campaigns">
      <app-campaigns
        (created)="goToEditPage($event, { create: true })"
        (editStarted)="goToEditPage($event)"
      />
    </app-softphone-page>
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
    }
    app-softphone-page {
      --large-content-end: 3;
    }
  `,
})
export class OutboundCampaignsPageComponent {
  private readonly router = inject(Router);
  private readonly campaignPagePath = inject(CAMPAIGN_PAGE_PATH);

  constructor() {
    // `CampaignsComponent` swallows creation errors and leaves showing them to this service. The
    // call sits in the constructor because `inject` needs an injection context.
    inject(CampaignToastsService).showBackgroundErrors();
  }

  /**
   * The default for the options lets an edit request pass just an id, which gives a URL without
   * the create parameter.
   */
  protected async goToEditPage(id: string, { create = false } = {}): Promise<void> {
    const queryParams = create ? { [PowerDialerRouteTokens.create]: true } : {};
    await this.router.navigate([this.campaignPagePath, id], { queryParams });
  }
}
