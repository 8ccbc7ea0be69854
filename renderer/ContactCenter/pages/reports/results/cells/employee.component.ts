import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { isGuid } from '@core/utils/guid-utils.model';
import { formatPhone, isValidPhone } from '@core/utils/phone-utils.model';
import { EMPTY_GUID, GENERAL_VOICEMAIL_BOX_ID } from '@data/interactions/request.model';
import { UserBadgeComponent } from '@data/people/user-badge.component';
import { UsersQuery } from '@data/users/users.query';

const noEmployeeTooltip =
  'Calls hung up during greetings or voice menus, resulting in no assigned call owner or employee participation';

/**
 * Shows who handled a call or message: a user, an external phone number, the general voicemail box
 * or nobody.
 */
@Component({
  selector: 'app-employee',
  imports: [UserBadgeComponent],
  template: `
    @if (user(); as user) {
      <app-user-badge [user]="user" [wide]="wide()" [showExtension]="showExtension()" />
    } @else if (employeeId() === generalVoicemailBoxId) {
      <i>General voicemail box</i>
    } @else if (isLoading()) {
      <span class="skeleton skeleton-animation__light"></span>
    } @else {
      <app-user-badge
        [fullname]="phone()"
        [wide]="wide()"
        [noUserTooltip]="phone() ? undefined : noEmployeeTooltip"
      />
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
    .skeleton {
      display: block;
      width: 140px;
      height: 24px;
    }
  `,
})
export class EmployeeComponent {
  /** The guid of a user or of the general voicemail box, or a phone number. */
  readonly employeeId = input.required<string>();
  readonly wide = input(false, { transform: booleanAttribute });
  readonly showExtension = input(false, { transform: booleanAttribute });

  private readonly usersQuery = inject(UsersQuery);
  protected readonly generalVoicemailBoxId = GENERAL_VOICEMAIL_BOX_ID;
  protected readonly noEmployeeTooltip = noEmployeeTooltip;

  private readonly isPerson = computed(
    () => isGuid(this.employeeId()) && this.employeeId() !== EMPTY_GUID,
  );
  protected readonly user = this.usersQuery.selectSignal((users) =>
    users.getEntity(this.employeeId()),
  );
  private readonly areUsersLoaded = this.usersQuery.selectSignal((users) => users.getHasCache());
  protected readonly isLoading = computed(() => this.isPerson() && !this.areUsersLoaded());
  protected readonly phone = computed(() => {
    const id = this.employeeId();
    // Checks for a guid first, because a guid can contain as many digits as a phone number.
    const isPhone = !isGuid(id) && isValidPhone(id, { onlyFullNumber: true });
    return isPhone ? formatPhone(id) : undefined;
  });
}
