/*
 * Renders the header variant of the status button from its inputs alone. The label names the
 * status for screen readers, while the badge and the running timer are hidden from them. The host
 * sets the button type, so a click does not submit a surrounding form.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { formatDurationShort } from '@core/utils/duration-format.model';
import type { InnerPresence } from '../main-status.model';
import { StatusBadgeComponent } from '../status-badge.component';

/** The button in the header that shows the user's status and a timer. */
@Component({
  selector: 'button[app-default-trigger]',
  imports: [StatusBadgeComponent],
  template: `
    <ng-content />
    <app-status-badge
      aria-hidden="true"
      dark
      tooltipDisabled
      [statusId]="statusId()"
      [innerPresence]="innerPresence()"
    />
    <span class="text">
      <span class="name">{{ label() }}</span>
      @if (duration(); as duration) {
        <span class="timer" aria-hidden="true">{{ duration }}</span>
      }
    </span>
  `,
  styleUrl: './default-trigger.component.scss',
  host: { type: 'button', '[class.open]': 'open()' },
})
export class DefaultTriggerComponent {
  readonly statusId = input.required<string>();
  readonly label = input.required<string>();
  readonly timerInSec = input<number | null>();
  readonly innerPresence = input<InnerPresence | null>();
  /**
   * `booleanAttribute` lets a bare `open` attribute count as true. The value only toggles the
   * `open` class on the host.
   */
  readonly open = input(false, { transform: booleanAttribute });

  /**
   * Only null and undefined remove the timer. Zero is a valid time and is formatted like any other
   * number, so a status that has just begun already shows its timer.
   */
  protected readonly duration = computed(() => {
    const seconds = this.timerInSec();
    return seconds == null ? null : formatDurationShort(seconds);
  });
}
