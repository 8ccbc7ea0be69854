/*
 * Shows one of several views for the active role, depending on `task` and on whether the role has
 * members. The child views report back through outputs: starting an action sets `task` to "select"
 * or "change-role", and their `undoChanges` sets it back to "rest". `task` is also tied to the
 * active role and the UI action, so a started task doesn't carry over to another role. In the
 * "rest" state, a new role or one without members gets the members-required view instead of the
 * member list.
 */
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
 * What the user is doing: viewing the members of the role ("rest"), selecting people to give them
 * this role ("select"), or changing the role of one member ("change-role").
 */
type Task = { name: 'rest' } | { name: 'select' } | { name: 'change-role'; user: string };

/**
 * The values that decide whether a task survives. The source creates a new object whenever it is
 * recomputed, so `computation` compares the fields and not the objects.
 */
type ViewState = { uiAction: RoleUiAction | undefined; roleId: string | null };

/** Shows the members of the open role, and lets the user change people's roles. */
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
          (undoChanges)="endTask()"
        />
      }
      @case ('change-role') {
        <app-select-user-role
          animate.enter="fade-in"
          heading="Change role"
          showButtons
          [user]="current.user"
          (undoChanges)="endTask()"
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
            (actionSelected)="startTask($event.userGuid)"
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
  /**
   * Undefined until the stream emits, which counts as neither "new" nor "view".
   */
  private readonly uiAction = toSignal(inject(RolesViewStateQuery).uiAction$);
  protected readonly roleId = inject(RolesQuery).selectSignal((roles) => roles.getActiveId());
  protected readonly isNew = computed(() => this.uiAction() === 'new');

  /** Resets to "rest" when the user opens another role or the role editor. */
  protected readonly task = linkedSignal<ViewState, Task>({
    source: computed(() => ({ uiAction: this.uiAction(), roleId: this.roleId() })),
    // Runs again when the role or the UI action changes. Going from "view" to another action
    // discards a "select" task, and returning to "view" then keeps "rest", because that is the
    // previous value by now. On the first run there is no `previous`, so the task starts as
    // "rest".
    computation: ({ uiAction, roleId }, previous) =>
      previous && previous.source.roleId === roleId && uiAction === 'view'
        ? previous.value
        : { name: 'rest' },
  });

  private readonly usersQuery = inject(UsersQuery);
  private readonly counts = toSignal(this.usersQuery.selectCountByRole());
  private readonly areUsersLoaded = this.usersQuery.selectSignal((users) => users.getHasCache());
  /**
   * Waits for the users to load, because a missing count would otherwise look like an empty role.
   * Once they are loaded, a missing entry and a count of 0 both mean that there are no members.
   */
  protected readonly hasNoMembers = computed(() => {
    const roleId = this.roleId();
    return !!roleId && this.areUsersLoaded() && !this.counts()?.[roleId];
  });

  /**
   * Without a user guid the action isn't about one member, so it opens the selection of several
   * people.
   */
  protected startTask(user: string | undefined): void {
    this.task.set(user ? { name: 'change-role', user } : { name: 'select' });
  }

  protected endTask(): void {
    this.task.set({ name: 'rest' });
  }
}
