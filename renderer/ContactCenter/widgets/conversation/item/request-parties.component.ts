/*
 * Passes the request through `describeParties`, which chooses the details to show by the direction
 * of the call or message, and hands the result to the template.
 */
import { Component, computed, input } from '@angular/core';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import type { CommunicationItem } from '@data/communications/communication-item.model';
import { UserTimePipe } from '@data/people/user-date.pipe';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';
import { IconChevronRightComponent } from '@ui-kit/icons/icons.component';
import { HoverMenuComponent } from '@ui-kit/menus/hover-menu.component';
import { describeParties } from './request-parties.model';

/** Shows who called or wrote, and when. Both phone numbers appear on hover. */
@Component({
  selector: 'app-request-parties',
  imports: [
    CountBadgeComponent,
    HoverMenuComponent,
    IconChevronRightComponent,
    PhonePipe,
    UserTimePipe,
  ],
  templateUrl: './request-parties.component.html',
  styleUrl: './request-parties.component.scss',
})
export class RequestPartiesComponent {
  readonly request = input.required<CommunicationItem>();

  /**
   * For an outbound request with `partyFrom.isMe`, `sender` is 'me'. For an inbound one it isn't
   * set, and the numbers swap roles.
   */
  protected readonly line = computed(() => describeParties(this.request()));
}
