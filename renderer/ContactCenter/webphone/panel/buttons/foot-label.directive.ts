import { Directive, effect, ElementRef, inject, input } from '@angular/core';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/**
 * Labels an icon button at the bottom of the softphone. The tooltip opens below the button, so that
 * it doesn't cover the names of the people on the call.
 */
@Directive({
  selector: 'button[appFootLabel]',
  hostDirectives: [TooltipDirective],
  host: {
    '[attr.aria-label]': 'appFootLabel()',
    '(focus)': 'showForKeyboard()',
    '(blur)': 'tooltip.hide()',
    '(click)': 'tooltip.hide()',
  },
})
export class FootLabelDirective {
  readonly appFootLabel = input.required<string>();

  private readonly button = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly tooltip = inject(TooltipDirective);

  constructor() {
    this.tooltip.appTooltipPosition = 'bottom';
    this.tooltip.appTooltipAlignment = 'center';
    this.tooltip.appTooltipClass = 'near';
    effect(() => (this.tooltip.appTooltip = this.appFootLabel()));
  }

  protected showForKeyboard(): void {
    if (this.button.matches(':focus-visible')) this.tooltip.show();
  }
}
