/*
 * Frames the projected content in a bordered box, with an optional heading above it.
 */
import { booleanAttribute, Component, input } from '@angular/core';

/** A labelled, outlined group in a menu. */
@Component({
  selector: 'app-dropdown-section',
  template: `
    @if (label(); as label) {
      <h5>{{ label }}</h5>
    }
    <div class="box"><ng-content /></div>
  `,
  styles: `
    :host {
      display: block;
    }
    h5 {
      margin-bottom: 8px;
      color: var(--text-muted);
      font: var(--text-body);
      line-height: 16px;
    }
    .box {
      padding: var(--dropdown-section-padding, 4px);
      border: 1px solid var(--border);
      border-radius: var(--radius-m);
    }
  `,
  host: { '[class.dark]': 'dark()' },
})
export class DropdownSectionComponent {
  /**
   * Undefined or an empty string leaves out the whole heading with its 8 px margin, so the box
   * then starts at the top of the host.
   */
  readonly label = input<string>();
  readonly dark = input(false, { transform: booleanAttribute });
}
