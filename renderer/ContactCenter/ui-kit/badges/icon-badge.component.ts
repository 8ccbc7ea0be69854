/*
 * Frames projected content, such as an icon, and shows a tooltip above it. The tooltip sits on the
 * inner box, while the colour is a class of the host.
 */
import { Component, input } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';

@Component({
  selector: 'app-icon-badge',
  imports: [MatTooltip],
  template: `
    <span class="box" matTooltipPosition="above" [matTooltip]="tooltip()">
      <span class="icon"><ng-content /></span>
    </span>
  `,
  styleUrl: './icon-badge.component.scss',
  host: { '[class]': 'color()' },
})
export class IconBadgeComponent {
  readonly tooltip = input<string | null>();
  readonly color = input<'grey-light' | 'accent' | 'dark' | 'light'>('grey-light');
}
