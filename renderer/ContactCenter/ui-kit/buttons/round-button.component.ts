/*
 * Turns the inputs into host classes and the native `disabled` property. Only content marked with
 * `icon` is projected, so plain text inside the button does not appear.
 */
import { booleanAttribute, Component, input } from '@angular/core';

/** The diameter in px. */
export type RoundButtonSize = 24 | 32 | 40 | 48;

/** A round button. Mark its icon with the attribute `icon`. */
@Component({
  selector: 'button[app-round-button]',
  template: `<span class="icon"><ng-content select="[icon]" /></span>`,
  styleUrl: './round-button.component.scss',
  host: {
    '[class]': `'size__' + size()`,
    '[class.dark]': 'dark()',
    '[class.filled]': 'filled()',
    '[class.selected]': 'selected()',
    '[disabled]': 'disabled()',
  },
})
export class RoundButtonComponent {
  /**
   * Becomes part of a class name: 40 gives `size__40`.
   */
  readonly size = input<RoundButtonSize>(24);
  /**
   * The bare attribute `filled` counts as true, and so do the bare forms of the flags below.
   */
  readonly filled = input(false, { transform: booleanAttribute });
  readonly dark = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly selected = input(false, { transform: booleanAttribute });
}
