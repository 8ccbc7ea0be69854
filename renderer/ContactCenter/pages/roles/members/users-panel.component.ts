import { Component, computed, inject, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { SelectUserRoleComponent } from '@data/people/select-user-role.component';
import { RolesQuery } from '@data/roles/roles.query';
import { UsersQuery } from '@data/users/users.query';
import { RolesViewStateQuery } from '../state/roles-view-state.query';
import type { RoleUiAction } from '../state/roles-view.store';
import { MembersRequiredComponent } from './members-required.component';
import { UsersActionSelectorComponent } from './users-action-selector.component';
import { UsersBatchRoleChangeComponent } from './users-batch-role-change.component';

/**
 * ┌─> view ────────────┬──> select ──────┐
 * │    ▲ the members   └──> change-role ─┤
 * │    ▼                                 │
 * ├─> members-required ───> select ──────┤
 * └──────────────────────────────────────┘
 * The resting states follow the members. What the user does in the others stays until it is done, or
 * another role is shown.
 */
type Task = { name: 'rest' } | { name: 'select' } | { name: 'change-role'; user: string };

type Shown = { uiAction: RoleUiAction | undefined; roleId: string | null };

/** The members of the shown role, and the ways to give people another one. */
@Component({
  selector: 'app-users-panel',
  imports: [
    MembersRequiredComponent,
    SelectUserRoleComponent,
    UsersActionSelectorComponent,
    UsersBatchRoleChangeComponent,
  ],
  template: `
    @let current = task();
    @switch (current.name) {
      @case ('select') {
        <app-users-batch-role-change
          animate.enter="fade-in"
          [targetRole]="roleId()"
          (undoChanges)="rest()"
        />
      }
      @case ('change-role') {
        <app-select-user-role
          animate.enter="fade-in"
          heading="Change role"
          showButtons
          [user]="current.user"
          (undoChanges)="rest()"
        />
      }
      @default {
        @if (isNew() || hasNoMembers()) {
          <app-members-required
            animate.enter="fade-in"
            [role]="roleId()"
            [showAddMembers]="!isNew()"
            (addClicked)="task.set({ name: 'select' })"
          />
        } @else {
          <app-users-action-selector
            animate.enter="fade-in"
            action="change-role"
            [targetRole]="roleId()"
            (actionSelected)="begin($event.userGuid)"
          />
        }
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 0;

      > * {
        flex: 1;
        min-height: 0;
        border-radius: var(--radius-l);
        background: var(--surface);
      }
    }
  `,
})
export class UsersPanelComponent {
  private readonly uiAction = toSignal(inject(RolesViewStateQuery).uiAction$);
  protected readonly roleId = inject(RolesQuery).selectSignal((roles) => roles.getActiveId());
  protected readonly isNew = computed(() => this.uiAction() === 'new');

  /** Another role, an editor that opens, and nothing else ends what the user does here. */
  protected readonly task = linkedSignal<Shown, Task>({
    source: computed(() => ({ uiAction: this.uiAction(), roleId: this.roleId() })),
    computation: ({ uiAction, roleId }, previous) =>
      previous && previous.source.roleId === roleId && uiAction === 'view'
        ? previous.value
        : { name: 'rest' },
  });

  private readonly usersQuery = inject(UsersQuery);
  private readonly counts = toSignal(this.usersQuery.selectCountByRole());
  private readonly areUsersKnown = this.usersQuery.selectSignal((users) => users.getHasCache());
  protected readonly hasNoMembers = computed(() => {
    const roleId = this.roleId();
    return !!roleId && this.areUsersKnown() && !this.counts()?.[roleId];
  });

  protected begin(user: string | undefined): void {
    this.task.set(user ? { name: 'change-role', user } : { name: 'select' });
  }

  protected rest(): void {
    this.task.set({ name: 'rest' });
  }
}
