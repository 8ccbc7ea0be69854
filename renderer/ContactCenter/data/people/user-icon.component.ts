import { booleanAttribute, Component, computed, input, linkedSignal } from '@angular/core';
import { includes } from '@core/utils/array-utils.model';
import { objectValues } from '@core/utils/object-utils.model';
import type { UserState } from '../users/user.model';
import { StatusBadgeSize } from '../statuses/status-badge.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { cleanName, getInitials, UserIconSize } from './user-icon.model';
import { UserStatusComponent } from './user-status.component';
import { IconBlockedComponent, IconStarComponent } from './users-icons.component';

function toBadgeSize(size: UserIconSize): StatusBadgeSize {
  if (!includes(objectValues(UserIconSize), size)) throw new Error(`unknown size: "${size}"`);
  if (size === UserIconSize.AdaptiveLarge) return StatusBadgeSize.Adaptive;
  return size === UserIconSize.Large ? StatusBadgeSize.Large : StatusBadgeSize.Medium;
}

/**
 * Shows a person's picture. If there is no picture, shows the initials, a count such as "+3" or a
 * silhouette.
 */
@Component({
  selector: 'app-user-icon',
  imports: [IconBlockedComponent, IconStarComponent, TooltipDirective, UserStatusComponent],
  templateUrl: './user-icon.component.html',
  styleUrl: './user-icon.component.scss',
  host: {
    '[class]': `'user-icon-' + size()`,
    '[class.user-icon-dark]': 'dark()',
    '[class.dark]': 'dark()',
    '[class.interactive]': 'isInteractive()',
  },
})
export class UserIconComponent {
  readonly name = input<string | null>();
  readonly imageUrl = input<string | null>();
  /** A colleague's guid. If it is set, the avatar shows the colleague's active status. */
  readonly userGuid = input<string | null>();
  readonly moreText = input<string | number | null>(null);
  readonly state = input<UserState | null>();
  readonly outlined = input(false, { transform: booleanAttribute });
  /** Shows only the first initial, because overlapping avatars would cover the second one. */
  readonly singleLetter = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly size = input<UserIconSize>(UserIconSize.Medium);
  readonly dark = input(false, { transform: booleanAttribute });
  /**
   * Set if a click on the status badge opens a menu. The rest of the avatar then ignores clicks.
   */
  readonly matMenuTriggerFor = input<unknown>();

  protected readonly fullName = computed(() => cleanName(this.name()));
  protected readonly initials = computed(() => {
    const letters = getInitials(this.name());
    return this.singleLetter() ? [...letters].slice(0, 1).join('') : letters;
  });
  /** Reset when the picture changes, because the new picture may load successfully. */
  protected readonly hasImageError = linkedSignal({
    source: this.imageUrl,
    computation: () => false,
  });
  protected readonly isInteractive = computed(() => !!this.matMenuTriggerFor());
  protected readonly badgeSize = computed(() => toBadgeSize(this.size()));
}
