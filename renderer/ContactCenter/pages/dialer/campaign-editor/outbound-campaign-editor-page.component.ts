import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { PowerDialerRouteTokens } from '@core/routing/power-dialer-route-tokens';
import { map } from 'rxjs';
import { CampaignEditorComponent } from './campaign-editor.component';

/**
 * The router reuses the page when only the id in the URL changes. The page still creates a new
 * editor for each id, so that changes to one campaign never end up in another.
 */
@Component({
  selector: 'app-outbound-campaign-editor-page',
  imports: [CampaignEditorComponent],
  template: `
    @for (id of [campaignId()]; track id) {
      <app-campaign-editor />
    }
  `,
  styles: `
    :host {
      display: block;
      height: 100%;
    }
  `,
})
export class OutboundCampaignEditorPageComponent {
  protected readonly campaignId = toSignal(
    inject(ActivatedRoute).paramMap.pipe(map((params) => params.get(PowerDialerRouteTokens.id))),
  );
}
