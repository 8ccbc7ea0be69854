import { Component, inject, input } from '@angular/core';
import { getFullUserName } from '../users/user-rules.model';
import { UsersQuery } from '../users/users.query';
import { UserIconComponent } from './user-icon.component';

/** The avatar of an option in the employee filter. */
@Component({
  selector: 'app-user-filter-icon',
  imports: [UserIconComponent],
  template: `
    <app-user-icon
      size="pre-small"
      [imageUrl]="user()?.avatars?.default_url"
      [name]="getFullUserName(user())"
    />
  `,
  host: { 'aria-hidden': 'true' }, // The name is shown next to the avatar
})
export class UserFilterIconComponent {
  /** A user's guid. */
  readonly id = input.required<string>();

  protected readonly getFullUserName = getFullUserName;
  protected readonly user = inject(UsersQuery).selectSignal((users) => users.getEntity(this.id()));
}
