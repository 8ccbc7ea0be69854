/*
 * Draws a round mark whose icon and background both follow from one input. The value becomes the
 * host's class, which sets `--filled`, the point where the accent colour ends in the gradient.
 */
import { Component, input } from '@angular/core';
import { IconCheckComponent, IconCloseComponent } from '@ui-kit/icons/icons.component';

/** Shows whether none, some or all permissions of a group are switched on. */
@Component({
  selector: 'app-progress-check',
  imports: [IconCheckComponent, IconCloseComponent],
  template: `
    @if (progress() === 'none') {
      <app-icon-close class="icon--24px" type="filled" />
    } @else {
      <app-icon-check class="icon--24px" />
    }
  `,
  styles: `
    :host {
      --filled: 0%;

      display: flex;
      flex-shrink: 0;
      align-items: center;
      justify-content: center;
      width: 32px;
      height: 32px;
      border-radius: 50%;
      color: var(--color-primary-220);
      fill: currentColor;
      background: linear-gradient(
        90deg,
        var(--color-accent-120) var(--filled),
        var(--color-primary-130) var(--filled)
      );
    }
    :host(.partial) {
      --filled: 50%;
    }
    :host(.full) {
      --filled: 100%;
    }
    app-icon-close {
      opacity: 0.4;
    }
  `,
  host: { role: 'img', '[class]': 'progress()', '[attr.aria-label]': 'progress()' },
})
export class ProgressCheckComponent {
  /**
   * The values double as class names in the styles and as the label for screen readers, so a
   * renamed value must be renamed there too. With `partial`, `--filled` is 50%, so the left half
   * gets the accent colour.
   */
  readonly progress = input<'none' | 'partial' | 'full'>('none');
}
