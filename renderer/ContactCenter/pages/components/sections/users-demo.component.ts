/*
 * Shows user badges, cards, list items, double avatars and status badges with users from the demo
 * directory. The providers replace the rights services with objects that return the shared
 * `actions` map, so the user components offer the same actions whichever user they show.
 */
import { Component } from '@angular/core';
import { RoleRightsService } from '@data/access/role-rights.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import type { UserActions } from '@data/users/user-actions.model';
import type { User } from '@data/users/user.model';
import { StatusBadgeComponent, StatusBadgeSize } from '@data/statuses/status-badge.component';
import { IconEducationComponent } from '@ui-kit/icons/icons.component';
import { UserBadgeComponent } from '@data/people/user-badge.component';
import { UserCardComponent } from '@data/people/user-card.component';
import { UserListItemComponent } from '@data/people/user-list-item/user-list-item.component';
import { demoDirectory, demoStatuses, demoUsers } from '../demo-directory';
import { UserIconDoubleComponent } from './user-icon-double.component';

const free = { restrictedByManage: false };
/**
 * 'copy' is present with the value undefined, so `has` finds it while `get` returns undefined. The
 * three middle actions share the `free` object, and 'delete' is the one marked as restricted.
 */
const actions: UserActions = new Map([
  ['copy', undefined],
  ['edit', free],
  ['reset-password', free],
  ['supervise', free],
  ['delete', { restrictedByManage: true }],
]);

@Component({
  selector: 'app-users-demo',
  imports: [
    IconEducationComponent,
    StatusBadgeComponent,
    UserBadgeComponent,
    UserCardComponent,
    UserIconDoubleComponent,
    UserListItemComponent,
  ],
  templateUrl: './users-demo.component.html',
  styles: `
    .row {
      display: flex;
      gap: 16px;
    }
    app-user-badge {
      width: 320px;
    }
    app-user-list-item {
      width: 100%;
    }
    .wide {
      max-width: 1900px;
    }
    .narrow {
      max-width: 1590px;
    }
    .cards {
      display: grid;
      gap: 16px;
      max-width: 446px;
    }
  `,
  providers: [
    ...demoDirectory,
    {
      provide: RoleRightsService,
      useValue: {
        // Returns the same map instance on each call, as does `getActionsMapForUser` below. A
        // change to it would show up for every user in the demo.
        getActions: () => actions,
        isUserInManageMode: () => false,
        isSelectable: () => true,
      },
    },
    {
      provide: UserAccessControlService,
      useValue: { getActionsMapForUser: async () => actions },
    },
  ],
})
export class UsersDemoComponent {
  /**
   * The second person has no picture, so the pair shows an icon with an image next to one that has
   * just a name.
   */
  protected readonly pair = [
    { name: 'Ann Weaver', avatarUrl: 'assets/images/art/onboarding-welcome.svg' },
    { name: 'Contact One' },
  ];
  protected readonly user: User | undefined = demoUsers[0];
  /**
   * Takes the first three letters as a search text that is sure to match the user's own first
   * name: 'Maria' would give 'Mar'. A shorter name is used whole.
   */
  protected readonly nameSearch = demoUsers[0]?.first_name.slice(0, 3) ?? '';
  /**
   * `find` returns undefined when the directory has no deleted user, so the template has to allow
   * for that.
   */
  protected readonly deletedUser = demoUsers.find(({ is_deleted }) => is_deleted);
  protected readonly badgeSizes = [StatusBadgeSize.Large, StatusBadgeSize.Medium];
  protected readonly statuses = demoStatuses;
}
