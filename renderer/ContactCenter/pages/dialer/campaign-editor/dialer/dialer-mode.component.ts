/*
 * Offers the campaign modes as radio buttons and emits the chosen one. The component doesn't store
 * the choice: the parent has to pass the new mode back through selectedMode, which also controls
 * the highlighting. For each option, getLockReason supplies both the tooltip and the disabled
 * state. During loading, the same options are drawn as placeholders, so the number of rows stays
 * the same.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { MatRadioButton, MatRadioGroup } from '@angular/material/radio';
import { campaignModeOptions, isCampaignInProgress } from '@data/campaigns/campaign-rules.model';
import type { CampaignMode, CampaignState } from '@data/campaigns/campaign.model';
import { IconSandClockComponent } from '@ui-kit/icons/icons.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { startedText } from './dialing-fields.model';

/**
 * The button is disabled only by a non-empty reason, so a lock must always come with a text.
 */
@Component({
  selector: 'app-dialer-mode',
  imports: [IconSandClockComponent, MatRadioButton, MatRadioGroup, TooltipDirective],
  template: `
    @if (loading()) {
      @for (option of availableModes; track option.mode) {
        <div class="option skeleton-animation__light"></div>
      }
    } @else {
      <mat-radio-group
        aria-label="Dialer mode"
        [value]="selectedMode()"
        (change)="modeChanged.emit($event.value)"
      >
        @for (option of availableModes; track option.mode) {
          @let lock = getLockReason(option);
          <div [appTooltip]="lock">
            <mat-radio-button
              class="option"
              [class.selected]="option.mode === selectedMode()"
              [class.coming]="!option.enabled"
              [value]="option.mode"
              [disabled]="!!lock"
            >
              <b>
                {{ option.name }}
                @if (!option.enabled) {
                  <app-icon-sand-clock class="icon--16px" />
                }
              </b>
              <span class="description">{{ option.description }}</span>
            </mat-radio-button>
          </div>
        }
      </mat-radio-group>
    }
  `,
  styleUrl: './dialer-mode.component.scss',
})
export class DialerModeComponent {
  readonly campaignState = input.required<CampaignState>();
  readonly selectedMode = input.required<CampaignMode>();
  readonly loading = input(false, { transform: booleanAttribute });
  readonly modeChanged = output<CampaignMode>();

  /**
   * Options that aren't enabled remain in the list, with a clock icon and a lock.
   */
  protected readonly availableModes = campaignModeOptions;
  private readonly isInProgress = computed(() => isCampaignInProgress(this.campaignState()));

  /** Returns the reason why the mode can't be selected, or null if it can be. */
  protected getLockReason({ enabled }: { enabled: boolean }): string | null {
    // Checked first, because it locks every option. A mode with enabled set to false therefore
    // shows startedText while the campaign is in progress, and 'Coming soon' otherwise.
    if (this.isInProgress()) return startedText;
    return enabled ? null : 'Coming soon';
  }
}
