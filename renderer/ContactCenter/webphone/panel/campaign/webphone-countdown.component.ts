import { Component, computed, input } from '@angular/core';
import { formatClock } from '@core/utils/duration-format.model';
import { MS_IN_SECOND } from '@core/utils/time-units.model';

/** When this much time is left, the countdown changes colour. */
const attentionTimeMs = 6000;

/** Shows how much time the agent has left for a preview or a wrap-up. */
@Component({
  selector: 'app-webphone-countdown',
  template: `{{ clock() }}`,
  styles: `
    :host {
      font-variant-numeric: tabular-nums;
    }
    :host(.attention) {
      color: var(--color-warn-130);
    }
  `,
  host: { role: 'timer', '[class.attention]': 'isUrgent()' },
})
export class WebphoneCountdownComponent {
  readonly timeMs = input.required<number>();

  protected readonly isUrgent = computed(() => this.timeMs() < attentionTimeMs);
  protected readonly clock = computed(() => formatClock(Math.floor(this.timeMs() / MS_IN_SECOND)));
}
