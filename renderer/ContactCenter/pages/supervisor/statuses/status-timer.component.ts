/*
 * Turns a start time into a running duration. `getSecondsSince` reads the clock's `now` signal, so
 * `duration` is computed again at each tick without a timer here.
 */
import { Component, computed, inject, input } from '@angular/core';
import { formatDurationShort } from '@core/utils/duration-format.model';
import { SupervisorClock } from '../supervisor-clock';

/** Shows how long an agent has been in their status. */
@Component({
  selector: 'app-status-timer',
  template: '{{ duration() }}',
  styles: `
    :host {
      color: var(--text-muted);
      font: var(--text-small);
      font-style: italic;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class StatusTimerComponent {
  readonly start = input.required<string>();

  /**
   * Not provided automatically, so a component above must provide the clock.
   */
  private readonly clock = inject(SupervisorClock);
  protected readonly duration = computed(() =>
    formatDurationShort(this.clock.getSecondsSince(this.start()), { full: true }),
  );
}
