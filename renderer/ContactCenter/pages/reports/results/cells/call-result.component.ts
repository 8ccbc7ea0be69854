/*
 * Shows the outcome of a call as a phone icon with a label. The call state is looked up in a table
 * whose entries hold the label and the CSS class of the tile. The tile is defined once as a
 * template, and is rendered either alone or inside the campaign badge wrapper.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input } from '@angular/core';
import type { CallState } from '@data/interactions/request.model';
import { IconPhoneComponent } from '@ui-kit/icons/icons.component';
import { CampaignBadgeWrapperComponent } from './campaign-badge-wrapper.component';

const connected = { label: 'Connected call', look: 'connected' };
const notConnected = { label: 'Didn’t connect', look: 'missed' };
const unknown = { label: 'Unknown call type', look: 'unknown' };
/**
 * The `Record` type requires an entry for each `CallState`, so a new state doesn't compile until
 * it gets a label here. States that share an entry look the same: a missed and an unanswered call
 * both read “Didn’t connect”.
 */
const results: Record<CallState, typeof connected> = {
  Connected: connected,
  Accepted: connected,
  Dropped: { label: 'Dropped call', look: 'dropped' },
  Missed: notConnected,
  Unanswered: notConnected,
  Abandoned: unknown,
};

@Component({
  selector: 'app-call-result',
  imports: [CampaignBadgeWrapperComponent, IconPhoneComponent, NgTemplateOutlet],
  template: `
    <ng-template #tile>
      <span class="tile" [class]="result().look">
        <app-icon-phone class="icon--16px" />
      </span>
    </ng-template>
    @if (isCampaign()) {
      <app-campaign-badge-wrapper>
        <ng-container [ngTemplateOutlet]="tile" />
      </app-campaign-badge-wrapper>
    } @else {
      <ng-container [ngTemplateOutlet]="tile" />
    }
    <span class="label">{{ result().label }}</span>
  `,
  styleUrl: './call-result.component.scss',
})
export class CallResultComponent {
  readonly state = input<CallState>();
  readonly isCampaign = input(false, { transform: booleanAttribute });

  protected readonly result = computed(() => {
    const state = this.state();
    // A row without a state gets the same result as `Abandoned`.
    return state ? results[state] : unknown;
  });
}
