/*
 * Puts an icon of a crossed circle into the shared icon badge and hands the tooltip text on to it.
 * No colour is bound, so the badge keeps its own default.
 */
import { Component, input } from '@angular/core';
import { IconXCircleComponent } from '@ui-kit/icons/icons.component';
import { IconBadgeComponent } from './icon-badge.component';

/** Marks the name of a deleted user, number or campaign. */
@Component({
  selector: 'app-deleted-icon',
  imports: [IconBadgeComponent, IconXCircleComponent],
  template: `<app-icon-badge [tooltip]="tooltip()"><app-icon-x-circle /></app-icon-badge>`,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      vertical-align: middle;
    }
    app-icon-x-circle {
      scale: 0.8;
    }
  `,
})
export class DeletedIconComponent {
  readonly tooltip = input<string | null>();
}
