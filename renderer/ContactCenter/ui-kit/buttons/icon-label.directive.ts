import { Directive, effect, inject, input } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';

/** Says what a button with nothing but an icon does: to screen readers, and in a tooltip. */
@Directive({
  selector: 'button[appIconLabel]',
  hostDirectives: [{ directive: MatTooltip, inputs: ['matTooltipPosition'] }],
  host: { '[attr.aria-label]': 'appIconLabel()' },
})
export class IconLabelDirective {
  readonly appIconLabel = input.required<string>();

  constructor() {
    const tooltip = inject(MatTooltip);
    tooltip.showDelay = 1000;
    effect(() => (tooltip.message = this.appIconLabel()));
  }
}
