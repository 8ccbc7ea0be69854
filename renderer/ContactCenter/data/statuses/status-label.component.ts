/*
 * Renders the status resolved by the inherited signals as its name, with a class for its presence
 * and the title as tooltip, or a skeleton placeholder while no status is found.
 */
import { Component } from '@angular/core';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { type InnerPresence, statusName } from './main-status.model';
import { ShownStatusDirective } from './shown-status.directive';

/**
 * The `Record` type makes the compiler demand a class for each presence.
 */
const statusClasses: Record<InnerPresence, string> = {
  available: 'status-available',
  dnd: 'status-dnd',
  onCall: 'status-on-call',
  wrapUp: 'status-wrap-up',
  outboundCallsOnly: 'status-outbound-only',
  offline: 'status-offline',
};

/** Shows the name of a status in its colour. */
@Component({
  selector: 'app-status-label',
  imports: [TooltipDirective],
  template: `
    @if (shownStatus(); as status) {
      <span class="label" [class]="statusClasses[status.systemPresence]" [appTooltip]="tooltip()">{{
        statusName(status)
      }}</span>
    } @else {
      <span class="placeholder skeleton-animation__light"></span>
    }
  `,
  styleUrl: './status-label.component.scss',
})
export class StatusLabelComponent extends ShownStatusDirective {
  /**
   * Templates can read only members of the component, so the module's constants are exposed as
   * fields.
   */
  protected readonly statusClasses = statusClasses;
  protected readonly statusName = statusName;
}
