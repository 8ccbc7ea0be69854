import { Component } from '@angular/core';
import { CampaignBadgeComponent } from '@ui-kit/badges/campaign-badge.component';

/** Adds the badge for outbound campaigns to the upper left corner of its content. */
@Component({
  selector: 'app-campaign-badge-wrapper',
  imports: [CampaignBadgeComponent],
  template: `<ng-content /><app-campaign-badge />`,
  styles: `
    :host {
      position: relative;
      display: block;
      flex-shrink: 0;
    }
    app-campaign-badge {
      position: absolute;
      top: -8px;
      left: -8px;
    }
  `,
})
export class CampaignBadgeWrapperComponent {}
