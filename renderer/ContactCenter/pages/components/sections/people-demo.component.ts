import { Component } from '@angular/core';
import { UserState } from '@data/users/user.model';
import { InnerPresence } from '@pages/statuses/shared/main-status.model';
import { StatusBadgeComponent } from '@pages/statuses/shared/status-badge.component';
import { StatusLabelComponent } from '@pages/statuses/shared/status-label.component';
import { SupervisorRoleComponent } from '@ui-kit/users/supervisor-role.component';
import { UserIconComponent } from '@ui-kit/users/user-icon.component';
import { UserIconSize } from '@ui-kit/users/user-icon.model';
import { UserRoleComponent } from '@ui-kit/users/user-role.component';
import { UserStackComponent } from '@ui-kit/users/user-stack.component';
import { demoDirectory, demoStatuses, demoUsers } from '../demo-directory';

@Component({
  selector: 'app-people-demo',
  imports: [
    StatusBadgeComponent,
    StatusLabelComponent,
    SupervisorRoleComponent,
    UserIconComponent,
    UserRoleComponent,
    UserStackComponent,
  ],
  templateUrl: './people-demo.component.html',
  providers: demoDirectory,
})
export class PeopleDemoComponent {
  protected readonly themes = ['light', 'dark'] as const;
  protected readonly sizes = Object.values(UserIconSize);
  protected readonly states = Object.values(UserState);
  protected readonly users = demoUsers;
  protected readonly statuses = demoStatuses;
  protected readonly innerPresences = [
    InnerPresence.Available,
    InnerPresence.Dnd,
    InnerPresence.OutOnly,
  ];
  protected readonly modes = ['Spy', 'Whisper', 'BargeIn', 'Intercept'] as const;
}
