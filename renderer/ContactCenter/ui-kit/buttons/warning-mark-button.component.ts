/*
 * Lays a warning mark over the top right corner of its host, next to the projected content. The
 * host is positioned so that the mark's offsets count from its edges.
 */
import { booleanAttribute, Component, input } from '@angular/core';
import { IconWarningComponent } from '@ui-kit/icons/icons.component';

/** Shows a warning icon on the corner of a button. */
@Component({
  selector: '[app-warning-mark-button]',
  imports: [IconWarningComponent],
  template: `
    <ng-content />
    @if (isEnabled()) {
      <span class="mark"><app-icon-warning /></span>
    }
  `,
  styles: `
    :host {
      position: relative;
    }
    .mark {
      position: absolute;
      top: -8px;
      right: -8px;
      width: 16px;
      height: 16px;
      border: 2px solid var(--color-primary-100);
      border-radius: 50%;
      background: var(--color-secondary-200);
    }
    app-icon-warning {
      width: 12px;
      height: 12px;
    }
  `,
})
export class WarningMarkButtonComponent {
  /**
   * Set through the selector attribute itself: the bare attribute shows the mark, and binding it
   * to false removes only the mark.
   */
  readonly isEnabled = input.required({
    alias: 'app-warning-mark-button',
    transform: booleanAttribute,
  });
}
