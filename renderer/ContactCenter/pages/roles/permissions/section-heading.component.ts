import { Component, input } from '@angular/core';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** The name of an area of rights, with a tooltip that explains the area. */
@Component({
  selector: 'app-section-heading',
  imports: [TooltipDirective],
  template: `
    <h4>
      <span
        appTooltipClass="left-align"
        appTooltipCursor="help"
        [appTooltip]="tooltip()"
        [appTooltipDecoration]="tooltip() ? 'dashed' : undefined"
        >{{ text() }}</span
      >
    </h4>
  `,
})
export class SectionHeadingComponent {
  readonly text = input.required<string>();
  readonly tooltip = input<string>();
}
