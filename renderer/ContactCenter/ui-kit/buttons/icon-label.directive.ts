import { Directive, effect, inject, input } from '@angular/core';
import {
  MAT_TOOLTIP_DEFAULT_OPTIONS,
  MatTooltip,
  type MatTooltipDefaultOptions,
} from '@angular/material/tooltip';

const tooltipOptions: MatTooltipDefaultOptions = {
  showDelay: 1000,
  hideDelay: 0,
  touchendHideDelay: 1500,
  // The tooltip often covers the next button, which must stay clickable.
  disableTooltipInteractivity: true,
};

/** Gives an icon button a name for screen readers and shows the same text as a tooltip. */
@Directive({
  selector: 'button[appIconLabel]',
  hostDirectives: [{ directive: MatTooltip, inputs: ['matTooltipPosition'] }],
  providers: [{ provide: MAT_TOOLTIP_DEFAULT_OPTIONS, useValue: tooltipOptions }],
  host: {
    '[attr.aria-label]': 'appIconLabel()',
    '(click)': 'tooltip.hide()', // The tooltip may cover the next button
  },
})
export class IconLabelDirective {
  readonly appIconLabel = input.required<string>();

  protected readonly tooltip = inject(MatTooltip);

  constructor() {
    effect(() => (this.tooltip.message = this.appIconLabel()));
  }
}
