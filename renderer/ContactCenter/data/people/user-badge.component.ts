import { booleanAttribute, Component, computed, contentChild, input } from '@angular/core';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { getFullUserName } from '../users/user-rules.model';
import type { User } from '../users/user.model';
import { IconBadgeComponent } from '@ui-kit/badges/icon-badge.component';
import { IconXCircleComponent } from '@ui-kit/icons/icons.component';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { UserIconComponent } from './user-icon.component';
import { IconProfileOffComponent } from './users-icons.component';

/**
 * Shows an employee's avatar and name, or "No employee". A child element marked `#stateIcon`
 * appears after the name.
 */
@Component({
  selector: 'app-user-badge',
  imports: [
    CutTextDirective,
    IconBadgeComponent,
    IconProfileOffComponent,
    IconXCircleComponent,
    PhonePipe,
    UserIconComponent,
  ],
  templateUrl: './user-badge.component.html',
  styleUrl: './user-badge.component.scss',
})
export class UserBadgeComponent {
  readonly user = input<User | null>();
  /** Replaces the name of `user`. */
  readonly fullname = input<string | null>();
  /** If `wide` is false, `showNumber` and `showExtension` are ignored. */
  readonly wide = input(false, { transform: booleanAttribute });
  readonly showNumber = input(false, { transform: booleanAttribute });
  readonly showExtension = input(false, { transform: booleanAttribute });
  readonly stateTooltip = input<string>();
  readonly noUserTooltip = input<string>();

  protected readonly stateIcon = contentChild('stateIcon');
  protected readonly name = computed(() => {
    const user = this.user();
    return this.fullname() ?? (user ? getFullUserName(user) : 'No employee');
  });
  protected readonly phone = computed(
    () => this.wide() && this.showNumber() && this.user()?.phones[0],
  );
  protected readonly extension = computed(
    () => this.wide() && this.showExtension() && this.user()?.extension,
  );
}
