/*
 * Moves a group of chosen users to the role in `targetRole`. The candidates come from
 * `UsersListController` as a map from user guid to whether that user may be moved; the selector's
 * rows, its locked rows and the final check in `assign` are all derived from that map. Applying a
 * selection runs `assign`, then `changeRole`, which asks the parent to close this view through
 * `undoChanges` after a success or when nothing changed.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { isNoChanges, isSuccess } from '@core/utils/operation-status.model';
import { SingleRun } from '@core/utils/task-queues.model';
import { UsersCheckboxSelectorComponent } from '@data/people/users-selector/users-checkbox-selector.component';
import { RolesQuery } from '@data/roles/roles.query';
import { UsersService } from '@data/users/users.service';
import { of, switchMap } from 'rxjs';
import { type RoleCandidates, UsersListController } from './users-list.controller';

/**
 * Stands in while the candidates are undefined, so the guid lists come out empty and `assign`
 * finds nobody to move.
 */
const nobody: RoleCandidates = new Map();

/** Lets the user give the same role to several people at once. */
@Component({
  selector: 'app-users-batch-role-change',
  imports: [UsersCheckboxSelectorComponent],
  template: `
    <app-users-checkbox-selector
      limitSelection
      useControls
      [heading]="heading()"
      [only]="candidateGuids()"
      [disableGuids]="lockedGuids()"
      [loading]="saving.isRunning() || !candidates()"
      (selected)="selected.set($event)"
      (apply)="$event ? assign() : close()"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    app-users-checkbox-selector {
      flex: 1;
    }
  `,
})
export class UsersBatchRoleChangeComponent {
  readonly targetRole = input<string | null>();
  readonly undoChanges = output<false>();

  private readonly toastService = inject(ToastNotificationsService);
  private readonly usersListController = inject(UsersListController);
  private readonly usersService = inject(UsersService);

  private readonly roleName = inject(RolesQuery).selectSignal(
    (roles) => roles.getEntity(this.targetRole() ?? '')?.name,
  );
  protected readonly heading = computed(() => {
    const name = this.roleName();
    return name ? `Assign as ${name}` : null;
  });
  /**
   * `switchMap` drops the stream of the former role when `targetRole` changes. Without a role the
   * value is undefined, which the template treats as loading.
   */
  protected readonly candidates = toSignal(
    toObservable(this.targetRole).pipe(
      switchMap((id) => (id ? this.usersListController.selectMapForRoleChange(id) : of(undefined))),
    ),
  );
  protected readonly candidateGuids = computed(() => [...(this.candidates() ?? nobody).keys()]);
  /**
   * Locked users stay in `candidateGuids` too, so they are listed but disabled: a map of a → true
   * and b → false gives the candidates a and b, and locks b.
   */
  protected readonly lockedGuids = computed(() =>
    [...(this.candidates() ?? nobody)].filter(([, mayMove]) => !mayMove).map(([guid]) => guid),
  );
  protected readonly selected = signal<readonly string[]>([]);
  protected readonly saving = new SingleRun();

  protected async assign(): Promise<void> {
    const roleId = this.targetRole();
    // Some of the selected users may have left the company or changed roles in the meantime.
    const mayMoveByGuid = this.candidates() ?? nobody;
    // `get` returns false for a locked user and undefined for one who is no longer a candidate, so
    // both are dropped. If nobody remains, no request is sent and the view stays open.
    const movableGuids = this.selected().filter((guid) => mayMoveByGuid.get(guid));
    if (roleId && movableGuids.length > 0) {
      await this.saving.run(() => this.changeRole(movableGuids, roleId));
    }
  }

  protected close(): void {
    this.undoChanges.emit(false);
  }

  private async changeRole(guids: string[], roleId: string): Promise<void> {
    const { status, data } = await this.usersService.changeRole(guids, roleId);
    if (isSuccess(status)) {
      const hasMovedSeveral = (data?.length ?? 0) > 1;
      this.toastService.openSuccess(
        hasMovedSeveral ? 'Users have been assigned to role' : 'User have been assigned to role',
      );
    }
    // With any other status the view stays open, so the user can try again.
    if (isSuccess(status) || isNoChanges(status)) this.close();
  }
}
