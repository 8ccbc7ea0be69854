import { booleanAttribute, Component, input } from '@angular/core';
import { IconMoreComponent } from '@ui-kit/icons/icons.component';

/**
 * The card inside a menu. With `includeButton`, the card shows a copy of the "more" button that
 * opened the menu, because the card covers the original.
 */
@Component({
  selector: 'app-dropdown-menu',
  imports: [IconMoreComponent],
  template: `
    @if (includeButton() || title()) {
      <header [class.menu]="includeButton()">
        @if (title(); as title) {
          <h5>{{ title }}</h5>
        }
        @if (includeButton()) {
          <button
            type="button"
            class="circle selected"
            tabindex="-1"
            aria-hidden="true"
            [class.left]="buttonPosition() === 'left'"
          >
            <app-icon-more class="icon--16px" />
          </button>
        }
      </header>
    }
    <ng-content />
  `,
  styleUrl: './dropdown-menu.component.scss',
  host: {
    '[class.default-width]': `width() === 'default'`,
    '[class.extended-width]': `width() === 'extended'`,
    '[class.dark]': 'dark()',
  },
})
export class DropdownMenuComponent {
  readonly title = input<string>();
  /**
   * "default" is 215 px, "extended" is 256 px. With "custom", the parent component sets the width.
   */
  readonly width = input<'default' | 'extended' | 'custom'>('default');
  readonly dark = input(false, { transform: booleanAttribute });
  readonly includeButton = input(false, { transform: booleanAttribute });
  readonly buttonPosition = input<'right' | 'left'>('right');
}
