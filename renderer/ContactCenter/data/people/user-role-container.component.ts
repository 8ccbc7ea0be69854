/*
 * Unpacks a user into the inputs of `app-user-role` and renders nothing without a user. Legacy
 * members don't get the supervisor badge, even if `is_supervisor` is set.
 */
import { Component, input } from '@angular/core';
import type { User } from '../users/user.model';
import { UserRoleComponent } from './user-role.component';

@Component({
  selector: 'app-user-role-container',
  imports: [UserRoleComponent],
  template: `
    @if (user(); as user) {
      <app-user-role
        [role]="user.role"
        [roleName]="user.roleName"
        [viewMode]="viewMode()"
        [showSupervisor]="user.is_supervisor && !user.is_legacy"
        [isLegacy]="user.is_legacy"
      />
    }
  `,
})
export class UserRoleContainerComponent {
  readonly user = input<User | null>();
  readonly viewMode = input<'default' | 'dark' | 'light'>('default');
}
