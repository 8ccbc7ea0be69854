import { Component } from '@angular/core';
import { UserState } from '@data/users/user.model';
import { InnerPresence } from '@pages/statuses/shared/main-status.model';
import {
  StatusBadgeComponent,
  StatusBadgeSize,
} from '@pages/statuses/shared/status-badge.component';
import { StatusLabelComponent } from '@pages/statuses/shared/status-label.component';
import { UserIconComponent } from '@ui-kit/users/user-icon.component';
import { UserIconSize } from '@ui-kit/users/user-icon.model';
import { demoDirectory, demoStatuses, demoUsers } from '../demo-directory';

@Component({
  selector: 'app-users-demo',
  imports: [StatusBadgeComponent, StatusLabelComponent, UserIconComponent],
  templateUrl: './users-demo.component.html',
  styles: `
    .row {
      display: flex;
      align-items: center;
      gap: 16px;
    }
  `,
  providers: demoDirectory,
})
export class UsersDemoComponent {
  protected readonly UserIconSize = UserIconSize;
  protected readonly sizes = Object.values(UserIconSize);
  protected readonly badgeSizes = [StatusBadgeSize.Large, StatusBadgeSize.Medium];
  protected readonly statuses = demoStatuses;
  protected readonly innerPresences = [
    InnerPresence.Available,
    InnerPresence.Dnd,
    InnerPresence.OutOnly,
  ];
  protected readonly users = demoUsers.slice(0, 6);
  protected readonly states = Object.values(UserState);
}
