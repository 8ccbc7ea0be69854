import { inject, Service } from '@angular/core';
import { Router } from '@angular/router';
import { LocationService } from '@core/platform/location.service';
import { membersRouting } from '@core/routing/members-routing';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { isSuccess, type OperationAnswer } from '@core/utils/operation-status.model';
import type { UserActionEvent } from '@data/users/user-actions.model';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { UsersService } from '@data/users/users.service';
import { escapeHtml } from '@ui-kit/markup/escape-html.model';
import { type ModalProperties, ModalService } from '@ui-kit/modal/modal.service';
import { BehaviorSubject, firstValueFrom, map, Subject, switchMap } from 'rxjs';
import { ChangePasswordController } from '../dialogs/change-password.controller';

/** Callbacks that report the progress of a deletion. Ignored for all other actions. */
export type ActionProgressTracker = {
  begin: (event: UserActionEvent) => void;
  finish: (event: UserActionEvent) => void;
  fail: (event: UserActionEvent) => void;
};

/**
 * Runs actions on members, such as editing or deleting them, and stores which members are selected.
 */
@Service()
export class UserActionsController {
  private readonly changePasswordController = inject(ChangePasswordController);
  private readonly locationService = inject(LocationService);
  private readonly membersRouting = inject(membersRouting);
  private readonly modalService = inject(ModalService);
  private readonly router = inject(Router);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly usersQuery = inject(UsersQuery);
  private readonly usersService = inject(UsersService);

  /** The guids of the selected members. Can include members who have since been deleted. */
  readonly selection$ = new BehaviorSubject<ReadonlySet<string>>(new Set());
  readonly usersSelected$ = this.selection$.pipe(
    switchMap((guids) => this.usersQuery.selectMany([...guids])),
    map((users) => users.filter(({ is_deleted: isDeleted }) => !isDeleted)),
  );
  /** The list's scroll position in px, which is restored when the user returns to the page. */
  listTop = 0;
  /** Whether the open member's details are hidden behind another card or the softphone. */
  isCardCovered = false;
  /** Emits a member's guid when the user opens the member's details. */
  readonly cardClicked$ = new Subject<string>();

  /** Runs an action on a member. Doesn't wait for the user to answer confirmation dialogs. */
  async handleAction(event: UserActionEvent, tracker?: ActionProgressTracker): Promise<void> {
    const { guid, action, isMe } = event;
    const { edit, editProfile } = this.membersRouting;
    switch (action) {
      case 'view':
        return this.toggleDetails(guid);
      case 'edit':
        await this.router.navigate(isMe ? [...editProfile] : [...edit, guid]);
        return;
      case 'copy':
        return this.openInvitationLike(guid);
      case 'change-password':
        if (isMe) this.changePasswordController.showModal();
        else this.changePasswordController.showReplacePasswordModal(guid);
        return;
      case 'reset-password':
        void this.resetPassword(guid);
        return;
      case 'delete':
        void this.deleteUser(event, tracker);
        return;
      case 'supervise': {
        const link = await firstValueFrom(this.usersQuery.selectSuperviseLink(guid));
        if (link) this.locationService.goTo(link);
      }
    }
  }

  /** Closes the details of the open member. */
  async cancelPreview(): Promise<void> {
    this.usersService.setActive(null);
    await this.router.navigate([...this.membersRouting.view]);
  }

  /** Asks for confirmation, then deletes all selected members. */
  async beginDeletionOfSelection(): Promise<void> {
    const users = await firstValueFrom(this.usersSelected$);
    if (users.length === 0) return;
    const isSingle = users.length === 1;
    const isConfirmed = await this.confirm({
      title: `Delete ${users.length} ${isSingle ? 'user' : 'users'}`,
      description: 'This action cannot be undone',
      confirmText: 'Delete anyway',
    });
    if (!isConfirmed) return;
    const guids = users.map(({ userGuid }) => userGuid);
    const isDeleted = await this.runOperation(() => this.usersService.deleteManyUsers(guids));
    if (!isDeleted) return;
    const subject = isSingle ? 'User has' : 'Users have';
    this.toastNotificationsService.openSuccess(`${subject} been successfully deleted`);
    this.selection$.next(new Set());
  }

  /** Opens the form for inviting a new member, prefilled with the settings of an existing one. */
  private async openInvitationLike(guid: string): Promise<void> {
    const { invite, from_query: fromQuery } = this.membersRouting;
    await this.router.navigate([...invite], { queryParams: { [fromQuery]: guid } });
  }

  private async toggleDetails(guid: string): Promise<void> {
    const isVisible = this.usersQuery.getActiveId() === guid && !this.isCardCovered;
    if (isVisible) return this.cancelPreview();
    this.usersService.setActive(guid);
    this.cardClicked$.next(guid);
    await this.router.navigate([...this.membersRouting.view, guid]);
  }

  private async deleteUser(event: UserActionEvent, tracker?: ActionProgressTracker): Promise<void> {
    const user = this.usersQuery.getExistingUser(event.guid);
    if (!user) return;
    const name = getFullUserName(user);
    const isConfirmed = await this.confirm({
      title: `Delete ${name}`,
      description: `<b>${escapeHtml(name)}</b>  may be associated with the existing call flows. If this user is the last one there, we will redirect incoming calls to your voicemail box to ensure the effective call routing.`,
      confirmText: 'Delete anyway',
    });
    if (!isConfirmed) return;
    tracker?.begin(event);
    if (await this.runOperation(() => this.usersService.deleteUser(event.guid))) {
      this.toastNotificationsService.openSuccess(`User ${name} has been successfully deleted`);
      tracker?.finish(event);
    } else {
      tracker?.fail(event);
    }
  }

  private async resetPassword(guid: string): Promise<void> {
    const user = this.usersQuery.getExistingUser(guid);
    if (!user) return;
    const name = escapeHtml(getFullUserName(user));
    const isConfirmed = await this.confirm({
      title: 'Reset password',
      description: `We will send information on how to change the password to <b>${name}</b>\`s email address`,
      confirmText: 'Reset',
    });
    if (isConfirmed && (await this.runOperation(() => this.usersService.resetPassword(guid)))) {
      this.toastNotificationsService.openSuccess('Password has been reset');
    }
  }

  private confirm(question: Omit<ModalProperties, 'cancelText'>): Promise<boolean> {
    return this.modalService.ask({ cancelText: 'Cancel', allowHtml: true, ...question });
  }

  /**
   * Returns whether the operation succeeded. If not, `UsersService` has already shown the error.
   */
  private async runOperation(send: () => Promise<OperationAnswer>): Promise<boolean> {
    try {
      return isSuccess((await send()).status);
    } catch {
      return false;
    }
  }
}
