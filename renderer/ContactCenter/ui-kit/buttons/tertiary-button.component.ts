/*
 * Gives its host element the look of a small button and can add an info icon after the projected
 * content. The inputs only switch host classes and that icon; clicks and the disabled state are
 * left to the host element.
 */
import { booleanAttribute, Component, input } from '@angular/core';
import { IconInfoComponent } from '@ui-kit/icons/icons.component';

/** A small square button for rows and panels. Its icon is 16 px wide. */
@Component({
  selector: '[app-tertiary-button]',
  imports: [IconInfoComponent],
  template: `
    <span class="content"><ng-content /></span>
    @if (showInfoIcon()) {
      <app-icon-info class="info icon--16px" />
    }
  `,
  styleUrl: './tertiary-button.component.scss',
  host: {
    '[class.stroke]': `appearance() === 'stroke'`,
    '[class.fill]': `appearance() === 'fill'`,
    '[class.light]': `theme() === 'light'`,
    '[class.dark]': `theme() === 'dark'`,
    '[class.active]': 'isActive()',
  },
})
export class TertiaryButtonComponent {
  /**
   * `default` sets neither `stroke` nor `fill`, so only the base styles apply.
   */
  readonly appearance = input<'default' | 'stroke' | 'fill'>('default');
  readonly showInfoIcon = input(false, { transform: booleanAttribute });
  readonly theme = input<'light' | 'dark'>('light');
  readonly isActive = input(false, { transform: booleanAttribute });
}
