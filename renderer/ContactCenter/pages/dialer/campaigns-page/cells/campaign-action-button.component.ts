/*
 * Draws one button whose icon, tooltip and operation follow from the campaign's state.
 * `findCampaignAction` maps the state to an action, the template renders it, and a click sends its
 * operation to the service. The component keeps no state of its own, so the button changes when
 * the parent passes a new `state`.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { CampaignState } from '@data/campaigns/campaign.model';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconPauseComponent, IconPlayComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { IconResumeComponent } from '../../icons/dialer-icons.component';
import { findCampaignAction } from './campaign-operations.model';

/** A button that runs, pauses or resumes the campaign. */
@Component({
  selector: 'app-campaign-action-button',
  imports: [
    IconPauseComponent,
    IconPlayComponent,
    IconResumeComponent,
    TertiaryButtonComponent,
    TooltipDirective,
  ],
  template: `
    @if (action(); as action) {
      <span [appTooltip]="action.tooltip">
        <button
          app-tertiary-button
          type="button"
          appearance="stroke"
          [attr.aria-label]="action.tooltip"
          [disabled]="!action.operation"
          (click)="sendOperation()"
        >
          @switch (action.icon) {
            @case ('play') {
              <app-icon-play />
            }
            @case ('resume') {
              <app-icon-resume />
            }
            @case ('pause') {
              <app-icon-pause />
            }
          }
        </button>
      </span>
    }
  `,
})
export class CampaignActionButtonComponent {
  readonly state = input.required<CampaignState>();
  readonly campaignId = input.required<string>();

  private readonly campaignsService = inject(CampaignsService);

  /**
   * Null, as for 'Draft' or 'Completed', hides the button altogether. An action without an
   * operation, as for 'Preparing', keeps it visible but disabled, with the reason in the tooltip.
   */
  protected readonly action = computed(() => findCampaignAction(this.state()));

  protected sendOperation(): void {
    // Looked up at click time, so it fits the latest state: 'Paused' gives 'Run', while 'Running'
    // falls to the default case and gives 'Pause'.
    const operation = this.action()?.operation;
    if (operation) void this.campaignsService.setState(this.campaignId(), operation);
  }
}
