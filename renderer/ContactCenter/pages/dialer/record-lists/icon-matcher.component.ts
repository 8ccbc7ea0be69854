/*
 * Displays a check or a close icon for the state of one column. The status input selects the icon
 * and its tooltip in the template, and also becomes the host's CSS class, which sets the colors.
 */
import { Component, input } from '@angular/core';
import { IconCheckComponent, IconCloseComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** Shows whether a column of the uploaded file is mapped to a field. */
@Component({
  selector: 'app-icon-matcher',
  imports: [IconCheckComponent, IconCloseComponent, TooltipDirective],
  template: `
    @if (status() === 'mapped') {
      <span role="img" [attr.aria-label]="mappedTooltip()" [appTooltip]="mappedTooltip()">
        <app-icon-check class="icon--16px" />
      </span>
    } @else {
      <span role="img" [attr.aria-label]="notMappedTooltip()" [appTooltip]="notMappedTooltip()">
        <app-icon-close class="icon--16px" />
      </span>
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      flex-shrink: 0;
      border-radius: 50%;
    }
    span {
      display: flex;
      align-items: center;
      justify-content: center;
      width: 24px;
      height: 24px;
    }
    :host(.mapped) {
      color: var(--color-primary-220);
      background: var(--color-accent-120);
    }
    :host(.not-mapped) {
      background: var(--color-primary-130);

      app-icon-close {
        opacity: 0.5;
      }
    }
  `,
  host: { '[class]': 'status()' },
})
export class IconMatcherComponent {
  /**
   * The values double as class names, so renaming one means changing the :host selectors as well.
   */
  readonly status = input<'mapped' | 'not-mapped'>('not-mapped');
  /**
   * Also used as the accessible name, because the icon is exposed as an image without text of its
   * own.
   */
  readonly mappedTooltip = input('Mapped');
  readonly notMappedTooltip = input('Not mapped');
}
