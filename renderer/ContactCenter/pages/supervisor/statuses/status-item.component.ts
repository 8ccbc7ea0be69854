/*
 * Draws a mark, a name and a number from two inputs, without any state of its own. The offline
 * status gets three coloured bars, and any other value, even a missing status, goes to the status
 * badge. A long name is cut with an ellipsis, and the number uses digits of equal width, so that
 * it doesn't jitter as it changes.
 */
import { Component, input } from '@angular/core';
import type { MainStatus } from '@data/statuses/main-status.model';
import { StatusBadgeComponent } from '@data/statuses/status-badge.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';

/** Shows how many agents are in a status. */
@Component({
  selector: 'app-status-item',
  imports: [CutTextDirective, StatusBadgeComponent],
  template: `
    @if (status()?.systemPresence === 'offline') {
      <span class="bars" aria-hidden="true"><i></i><i></i><i></i></span>
    } @else {
      <app-status-badge inline [status]="status()" />
    }
    <span class="name" appCutText>{{ status()?.name ?? '' }}</span>
    <strong>{{ count() }}</strong>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-s);
      min-width: 0;
      font: var(--text-small);
    }
    .name {
      overflow: hidden;
      color: var(--text-muted);
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    strong {
      font: var(--text-body-strong);
      font-variant-numeric: tabular-nums;
    }
    .bars {
      display: inline-flex;
      flex-shrink: 0;
      gap: 2px;
    }
    i {
      width: 4px;
      height: 12px;
      border: 1px solid var(--color-primary-150);
      border-radius: 2px;
    }
    i:nth-child(2) {
      border-color: var(--color-warn-140);
    }
    i:nth-child(3) {
      border-color: var(--color-accent-150);
    }
  `,
})
export class StatusItemComponent {
  /**
   * May be null or undefined. The name is then empty, but the number is still shown.
   */
  readonly status = input<MainStatus | null>();
  /**
   * Arrives already counted, and 0 is displayed like any other number.
   */
  readonly count = input(0);
}
