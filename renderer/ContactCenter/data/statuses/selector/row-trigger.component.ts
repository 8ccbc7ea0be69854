/*
 * Renders the compact variant of the status button used in rows, with a status label on the left
 * and the time on the right. It gets the status id rather than a text, and leaves the name to the
 * label component. The timer is hidden from screen readers, and its equally wide digits keep the
 * text from shifting as it counts.
 */
import { Component, input } from '@angular/core';
import { DurationPipe } from '@core/utils/pipes/duration.pipe';
import type { InnerPresence } from '../main-status.model';
import { StatusLabelComponent } from '../status-label.component';

/** The button in a user's row that shows the user's status and its duration. */
@Component({
  selector: 'button[app-row-trigger]',
  imports: [DurationPipe, StatusLabelComponent],
  template: `
    <ng-content />
    <app-status-label [statusId]="statusId()" [innerPresence]="innerPresence()" />
    @if (timerInSec(); as seconds) {
      <span class="timer" aria-hidden="true">{{ seconds | duration: 'period' : true }}</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 8px;
      width: 100%;
      min-height: 24px;
    }
    .timer {
      flex-shrink: 0;
      font: var(--text-small);
      font-variant-numeric: tabular-nums;
    }
  `,
  host: { type: 'button' },
})
export class RowTriggerComponent {
  readonly statusId = input.required<string>();
  readonly timerInSec = input<number | null>();
  readonly innerPresence = input<InnerPresence | null>();
}
