import { Component } from '@angular/core';
import type { User } from '@data/users/user.model';
import { StatusBadgeComponent, StatusBadgeSize } from '@data/statuses/status-badge.component';
import { IconEducationComponent } from '@ui-kit/icons/icons.component';
import { UserBadgeComponent } from '@data/people/user-badge.component';
import { demoDirectory, demoStatuses, demoUsers } from '../demo-directory';
import { UserIconDoubleComponent } from './user-icon-double.component';

@Component({
  selector: 'app-users-demo',
  imports: [
    IconEducationComponent,
    StatusBadgeComponent,
    UserBadgeComponent,
    UserIconDoubleComponent,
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
  `,
  providers: demoDirectory,
})
export class UsersDemoComponent {
  protected readonly pair = [
    { name: 'Ann Weaver', avatarUrl: 'assets/images/art/no-results.png' },
    { name: 'Contact One' },
  ];
  protected readonly user: User | undefined = demoUsers[0];
  protected readonly deletedUser = demoUsers.find(({ is_deleted }) => is_deleted);
  protected readonly badgeSizes = [StatusBadgeSize.Large, StatusBadgeSize.Medium];
  protected readonly statuses = demoStatuses;
}
