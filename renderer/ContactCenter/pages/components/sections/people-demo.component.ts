/*
 * Supplies sample users, statuses and option lists for a page of user icons, roles, stacks and
 * status labels. The demo directory is provided on the component itself, so child components
 * resolve those providers from here before they look further up.
 */
import { Component } from '@angular/core';
import { UserState } from '@data/users/user.model';
import { InnerPresence } from '@data/statuses/main-status.model';
import { StatusBadgeComponent } from '@data/statuses/status-badge.component';
import { StatusLabelComponent } from '@data/statuses/status-label.component';
import { SupervisorRoleComponent } from '@data/people/supervisor-role.component';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserIconSize } from '@data/people/user-icon.model';
import { UserRoleComponent } from '@data/people/user-role.component';
import { UserStackComponent } from '@data/people/user-stack.component';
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
  /**
   * Read from the source object, so a size added there appears here without an edit; the same goes
   * for the states below.
   */
  protected readonly sizes = Object.values(UserIconSize);
  protected readonly states = Object.values(UserState);
  protected readonly users = demoUsers;
  protected readonly statuses = demoStatuses;
  /**
   * Listed by hand, unlike the sizes and states, so another InnerPresence member shows up only
   * once it is added here.
   */
  protected readonly innerPresences = [
    InnerPresence.Available,
    InnerPresence.Dnd,
    InnerPresence.OutOnly,
  ];
  /**
   * Literal types let the compiler check each mode against the input that receives it.
   */
  protected readonly modes = ['Spy', 'Whisper', 'BargeIn', 'Intercept'] as const;
}
