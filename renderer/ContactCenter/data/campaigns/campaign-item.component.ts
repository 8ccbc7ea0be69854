/*
 * Renders one campaign as a name with optional details. The input is first converted by
 * `describeCampaignItem`, and the template reads only that description, so it needs no separate
 * branches for current, archived and restored campaigns. `variant` and `wide` are independent: the
 * first decides which details appear, the second whether there is a second line for them.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { DeletedIconComponent } from '@ui-kit/badges/deleted-icon.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { UserDatePipe } from '../people/user-date.pipe';
import { type CampaignItem, describeCampaignItem } from './campaign-item.model';
import { CampaignStateComponent } from './campaign-state.component';

/** Shows the name of a current or deleted campaign. */
@Component({
  selector: 'app-campaign-item',
  imports: [CampaignStateComponent, CutTextDirective, DeletedIconComponent, UserDatePipe],
  template: `
    @let campaign = description();
    @if (variant() === 'extended') {
      <app-campaign-state variant="minified" [state]="campaign.state" />
    }
    <span class="texts">
      <span class="first">
        <span class="name" appCutText>{{ campaign.name }}</span>
        @if (variant() === 'extended') {
          <span class="mode">{{ campaign.shortMode }}</span>
        } @else if (campaign.isDeleted) {
          <app-deleted-icon tooltip="Deleted" />
        }
      </span>
      @if (wide()) {
        <small>
          @if (variant() === 'extended') {
            {{ campaign.state }} • {{ campaign.event }}
            {{ campaign.date ? (campaign.date | userDate: 'MMM d, yyyy') : '' }}
          } @else {
            {{ campaign.mode }}
          }
        </small>
      }
    </span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-s);
      min-width: 0;
    }
    .texts {
      display: grid;
      min-width: 0;
    }
    .first {
      display: flex;
      align-items: center;
      gap: var(--space-s);
      min-width: 0;
    }
    .name {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .mode {
      flex-shrink: 0;
      padding: 0 6px;
      border-radius: var(--radius-s);
      color: var(--text-muted);
      background: var(--tint-hover);
      font: var(--text-small);
    }
    small {
      overflow: hidden;
      color: var(--text-muted);
      font: var(--text-small);
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
})
export class CampaignItemComponent {
  /**
   * A campaign with a mode that `campaignModeLabel` doesn't know makes the description throw, and
   * with it the rendering.
   */
  readonly item = input.required<CampaignItem>();
  /**
   * "extended" adds the state icon and the short mode. It has no deleted badge, because the icon
   * of the "Archived" state already tells that. With `wide`, the second line contains state, event
   * and date instead of the long mode.
   */
  readonly variant = input<'default' | 'extended'>('default');
  /** Shows a second line with details. */
  readonly wide = input(false, { transform: booleanAttribute });

  /**
   * Recalculated when `item` receives another object. Changing a field of the same object has no
   * effect on what is shown.
   */
  protected readonly description = computed(() => describeCampaignItem(this.item()));
}
