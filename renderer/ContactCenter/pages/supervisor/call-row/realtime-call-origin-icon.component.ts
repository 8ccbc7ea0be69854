/*
 * Picks one icon class from a call's origin and event, recomputed when either input changes. When
 * no class results, the template renders nothing. A transfer is checked first, so it shows even
 * without an origin.
 */
import { Component, computed, input } from '@angular/core';
import type { CallOrigin, InteractionEventKind } from '@core/realtime/interaction-event.model';

const directions: Partial<Record<CallOrigin, string>> = {
  incoming: 'inbound',
  outgoing: 'outbound',
  outcamp: 'outbound',
};

/** Shows the direction of the call, and whether it is on hold or being transferred. */
@Component({
  selector: 'app-realtime-call-origin-icon',
  template: `
    @if (icon(); as icon) {
      <i [class]="icon"></i>
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      flex-shrink: 0;
    }
  `,
})
export class RealtimeCallOriginIconComponent {
  readonly origin = input<CallOrigin>();
  readonly event = input<InteractionEventKind | null>();

  protected readonly icon = computed(() => {
    if (this.event() === 'transfer') return 'icon-event-transfer';
    const origin = this.origin();
    const direction = origin && directions[origin];
    if (!direction) return undefined;
    // A campaign call has the origin outcamp, so on hold it gets icon-event-outbound-hold, and
    // otherwise icon-event-outbound.
    return this.event() === 'hold' ? `icon-event-${direction}-hold` : `icon-event-${direction}`;
  });
}
