/*
 * Turns the direction, state and status of a call into an icon and a text. `presentCall` chooses
 * both, and the template uses the one computed result for the CSS class, the icon and the text, so
 * they can't disagree. Without a mark, no icon is shown. Campaign calls also show their campaign
 * before the text.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import type { RequestCampaign } from '@data/communications/communication-request.model';
import type { CallState, CallStatus, RequestDirection } from '@data/interactions/request.model';
import { IconPauseComponent, IconPhoneComponent } from '@ui-kit/icons/icons.component';
import { presentCall } from './call-state.model';
import { RequestCampaignComponent } from './request-campaign.component';

/** Shows the status of a call in progress, or the result of a call that has ended. */
@Component({
  selector: 'app-call-state',
  imports: [IconPauseComponent, IconPhoneComponent, RequestCampaignComponent],
  template: `
    <span class="icon" aria-hidden="true" [class]="presentation().mark">
      @switch (presentation().mark) {
        @case ('hold') {
          <app-icon-pause />
        }
        @case ('ringing') {
          <i></i><i></i><i></i>
        }
        @case (undefined) {}
        @default {
          <app-icon-phone type="filled" />
        }
      }
    </span>
    @if (direction() === 'Outcamp') {
      <app-request-campaign [campaign]="campaign()" />
    }
    <em>{{ presentation().text }}</em>
  `,
  styleUrl: './call-state.component.scss',
  host: { '[class.disabled]': 'disabled()' },
})
export class CallStateComponent {
  readonly direction = input.required<RequestDirection>();
  /**
   * Affects the result only when `status` is undefined. Until then, `status` alone decides what is
   * shown.
   */
  readonly state = input.required<CallState>();
  /** Undefined once the call has ended. */
  readonly status = input<CallStatus>();
  readonly campaign = input<RequestCampaign>();
  /**
   * Lets a parent write the bare attribute for true. In this class, the value only toggles a CSS
   * class on the host.
   */
  readonly disabled = input(false, { transform: booleanAttribute });

  protected readonly presentation = computed(() =>
    presentCall(this.direction(), this.state(), this.status()),
  );
}
