import { Component, input } from '@angular/core';
import { TooltipComponent } from '@ui-kit/tooltip/tooltip.component';

/**
 * The tooltip over a bar. `position` is the middle of its lower edge, in px from the corner of the window.
 */
@Component({
  selector: 'app-chart-tooltip',
  imports: [TooltipComponent],
  template: `<app-tooltip class="side-top" [text]="text()" />`,
  styles: `
    :host {
      --tooltip-padding: 4px;

      position: fixed;
      z-index: 1000;
      pointer-events: none;
    }
    app-tooltip {
      translate: -50% -100%;
    }
  `,
  host: { '[style.left.px]': 'position().x', '[style.top.px]': 'position().y' },
})
export class ChartTooltipComponent {
  readonly text = input.required<string>();
  readonly position = input.required<{ x: number; y: number }>();
}
