/*
 * Applies one change of business numbers to all members who are selected at the time of the call.
 * The selection comes from `UserActionsController`, the request goes through `UserDetailsService`,
 * and the caller gets a plain boolean.
 */
import { inject, Service } from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { isNotFail } from '@core/utils/operation-status.model';
import type {
  NumbersAssignment,
  NumbersOperationType,
} from '@data/user-details/user-details.model';
import { UserDetailsService } from '@data/user-details/user-details.service';
import { firstValueFrom } from 'rxjs';
import { UserActionsController } from '../actions/user-actions.controller';

/** Assigns or unassigns business numbers for all selected members. */
@Service()
export class BatchNumbersService {
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly userActionsController = inject(UserActionsController);
  private readonly userDetailsService = inject(UserDetailsService);

  /**
   * Returns whether the change succeeded. If not, `UserDetailsService` has already shown the error.
   */
  async changeNumbers(numbers: NumbersAssignment, type: NumbersOperationType): Promise<boolean> {
    const guids = await this.listSelectedGuids();
    try {
      const { status } = await this.userDetailsService.assignNumbers(guids, numbers, type);
      const isAccepted = isNotFail(status);
      if (!isAccepted) return false;
    } catch {
      // A rejected request and a failed status look the same to the caller: both give false, and
      // no success toast appears.
      return false;
    }
    // The verb is built from the type, so `assign` gives "assigned". A new type would need a name
    // that also takes a plain "ed".
    this.toastNotificationsService.openSuccess(`Business numbers successfully ${type}ed`);
    return true;
  }

  /**
   * Takes the current selection once instead of following it. Selected members who have since been
   * deleted are already filtered out by `usersSelected$`.
   */
  async listSelectedGuids(): Promise<string[]> {
    const users = await firstValueFrom(this.userActionsController.usersSelected$);
    return users.map(({ userGuid }) => userGuid);
  }
}
