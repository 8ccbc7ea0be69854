/*
 * Works out which bulk operations the current selection allows and starts them. The selection
 * lives in `UserActionsController`: `users` follows it, the permission signals are derived from
 * the members in it, and unselecting writes a new set back. Role changes are sent from here
 * through `UsersService`, while deletion is handed to the controller.
 */
import { SlicePipe } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { AnalyticsEventName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { isSuccess } from '@core/utils/operation-status.model';
import type { RoleRights } from '@data/access/role-rights.model';
import { RoleRightsService } from '@data/access/role-rights.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { getBulkOperationsLimitText } from '@data/user-details/user-details.model';
import { UsersQuery } from '@data/users/users.query';
import { UsersService } from '@data/users/users.service';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';
import { IconTrashComponent } from '@ui-kit/icons/icons.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { VScrollDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { UserActionsController } from '../actions/user-actions.controller';
import { AssignNumbersDropdownComponent } from './assign-numbers-dropdown.component';
import { RoleDropdownSelectorComponent } from './role-dropdown-selector.component';
import { listGuidsWithoutRole } from './role-options.model';
import { SelectedUserOptionComponent } from './selected-user-option.component';
import { UnassignNumbersDropdownComponent } from './unassign-numbers-dropdown.component';

/**
 * Must equal the height in the styles of `SelectedUserOptionComponent`, since `rowHeights`
 * describes the rows with this number.
 */
const ROW_HEIGHT = 64;
const ADMIN_OR_LEGACY_SELECTED_TOOLTIP =
  'Please note that this action is unavailable for selected administrators or legacy users. Please deselect them.';
const NO_NUMBERS_ASSIGNED_TOOLTIP =
  'This action is unavailable because you don’t have access to manage any business numbers';

/** Lists the selected members and offers bulk operations on them. */
@Component({
  selector: 'app-users-batch-operations',
  imports: [
    AssignNumbersDropdownComponent,
    CountBadgeComponent,
    IconTrashComponent,
    RoleDropdownSelectorComponent,
    RowWindowDirective,
    ScrollbarComponent,
    SelectedUserOptionComponent,
    SlicePipe,
    TooltipDirective,
    UnassignNumbersDropdownComponent,
    VScrollDirective,
  ],
  templateUrl: './users-batch-operations.component.html',
  styleUrl: './users-batch-operations.component.scss',
})
export class UsersBatchOperationsComponent {
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly roleRightsService = inject(RoleRightsService);
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly userActionsController = inject(UserActionsController);
  private readonly usersQuery = inject(UsersQuery);
  private readonly usersService = inject(UsersService);

  protected readonly users = toSignal(this.userActionsController.usersSelected$, {
    initialValue: [],
  });
  protected readonly rowHeights = computed(() => this.users().map(() => ROW_HEIGHT));
  /**
   * Distinct roles, so that rights are looked up once per role instead of once per member: 40
   * members with two roles take two lookups.
   */
  private readonly roles = computed(() => new Set(this.users().map(({ role }) => role)));
  private readonly hasLegacy = computed(() => this.users().some((user) => user.is_legacy));
  private readonly hasAnyNumber = toSignal(inject(UserAccessControlService).hasAnyNumberAssigned());
  /**
   * `hasAnyNumber` is undefined until its stream emits, and that counts as having no numbers.
   * Legacy users block assignment whatever rights their role gives.
   */
  protected readonly mayAssign = computed(
    () => !!this.hasAnyNumber() && !this.hasLegacy() && this.hasRightForAll('mayEditFully'),
  );
  /**
   * Unlike `mayAssign`, this accepts legacy users, because a role change includes them.
   */
  protected readonly mayChangeRole = computed(() => this.hasRightForAll('mayEditProfile'));
  protected readonly mayDelete = computed(() => this.hasRightForAll('mayDelete'));
  /** Whether an operation is running on any member, selected or not. */
  protected readonly isInProgress = this.usersQuery.selectSignal((users) =>
    Object.values(users.getValue().inProgress).some(Boolean),
  );

  private readonly batchLimit = toSignal(inject(ConfigStateQuery).$usersBatchLimit);
  /**
   * Undefined until the stream emits. Until then `limit` shows the configured maximum, if that is
   * known.
   */
  private readonly isWithinLimit = toSignal(this.usersQuery.withinBatchLimit$);
  /** The maximum number of selected members, or null if the company is too small to exceed it. */
  protected readonly limit = computed(() =>
    this.isWithinLimit() ? null : (this.batchLimit() ?? null),
  );
  /**
   * Compares with null instead of testing for a truthy value, so a limit of 0 would still get a
   * text.
   */
  protected readonly limitTooltip = computed(() => {
    const limit = this.limit();
    return limit === null ? null : getBulkOperationsLimitText(limit);
  });

  /**
   * Explains why a number operation is disabled, or returns `text` when it is allowed. The check
   * for numbers comes first: without any, `mayAssign` is false as well, and the user would be told
   * to deselect members, which wouldn't help.
   */
  protected findTooltip(text: string): string {
    if (!this.hasAnyNumber()) return NO_NUMBERS_ASSIGNED_TOOLTIP;
    return this.mayAssign() ? text : ADMIN_OR_LEGACY_SELECTED_TOOLTIP;
  }

  protected sendEvent(name: AnalyticsEventName): void {
    this.analyticsService.sendEvent(name, this.analyticsScreen.value);
  }

  /**
   * Sends the members that `listGuidsWithoutRole` returns, not the whole selection. With two
   * current users and one legacy user who all have 'Agent', choosing 'Agent' sends one guid and
   * reports "Role was successfully updated".
   */
  protected async changeRole(roleId: string): Promise<void> {
    const guids = listGuidsWithoutRole(this.users(), roleId);
    // Stops before the request, because there would be nobody to change.
    if (guids.length === 0) {
      this.toastNotificationsService.openWarning('There are no eligible users to change');
      return;
    }
    try {
      const { status } = await this.usersService.changeRole(guids, roleId);
      // Any other status ends here without a success message.
      if (!isSuccess(status)) return;
      const subject = guids.length === 1 ? 'Role was' : 'Roles were';
      this.toastNotificationsService.openSuccess(`${subject} successfully updated`);
    } catch {
      // `UsersService` has already shown the error.
    }
  }

  protected deleteAll(): void {
    this.sendEvent('Delete_Users_Bulk');
    // The event above is sent first, so it counts the click, whatever becomes of the deletion.
    // `void` marks that the promise is not awaited.
    void this.userActionsController.beginDeletionOfSelection();
  }

  /**
   * Changes a copy, because code that still holds the old set must not see it change. A guid that
   * isn't selected leaves the contents as they were.
   */
  protected unselect(guid: string): void {
    const selection = new Set(this.userActionsController.selection$.value);
    selection.delete(guid);
    this.userActionsController.selection$.next(selection);
  }

  /**
   * Emits a new empty set instead of clearing the current one, for the same reason as in
   * `unselect`.
   */
  protected unselectAll(): void {
    this.userActionsController.selection$.next(new Set());
  }

  /**
   * One role without the right is enough for false. For an empty selection `every` returns true,
   * so the result doesn't tell whether anyone is selected.
   */
  private hasRightForAll(right: keyof RoleRights): boolean {
    return [...this.roles()].every((role) => this.roleRightsService.getRights(role)[right]);
  }
}
