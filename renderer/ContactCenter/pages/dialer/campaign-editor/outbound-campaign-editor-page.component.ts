import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { PowerDialerRouteTokens } from '@core/routing/power-dialer-route-tokens';
import { map } from 'rxjs';
import { CampaignEditorComponent } from './campaign-editor.component';

/**
 * Creates a new editor when the id in the URL changes. Otherwise, the router would reuse the
 * editor, and one campaign's changes could end up in another campaign.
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
