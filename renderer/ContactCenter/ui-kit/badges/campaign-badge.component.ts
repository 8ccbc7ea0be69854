import { Component } from '@angular/core';
import { IconSpeakerComponent } from '@ui-kit/icons/icons.component';

/**
 * Marks interactions that belong to an outbound campaign. The border separates the badge from the
 * icon that it overlaps.
 */
@Component({
  selector: 'app-campaign-badge',
  imports: [IconSpeakerComponent],
  template: `<app-icon-speaker />`,
  styles: `
    :host {
      display: inline-flex;
      flex-shrink: 0;
      box-sizing: content-box;
      width: 12px;
      height: 12px;
      border: 2px solid var(--campaign-badge-border-color, var(--surface));
      border-radius: 50%;
      color: var(--color-primary-220);
      background: var(--color-accent-120);
    }
  `,
})
export class CampaignBadgeComponent {}
