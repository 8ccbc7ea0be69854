import { Component, input } from '@angular/core';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

/** The heading of a section of role permissions, with a tooltip that explains the section. */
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
