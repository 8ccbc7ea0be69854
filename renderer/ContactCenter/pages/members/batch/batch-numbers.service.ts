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

/** Gives business numbers to the selected members, and takes them away. */
@Service()
export class BatchNumbersService {
  private readonly toastNotificationsService = inject(ToastNotificationsService);
  private readonly userActionsController = inject(UserActionsController);
  private readonly userDetailsService = inject(UserDetailsService);

  /** Returns whether it was done. The service has shown a failure. */
  async send(numbers: NumbersAssignment, type: NumbersOperationType): Promise<boolean> {
    const guids = await this.listGuids();
    try {
      const { status } = await this.userDetailsService.assignNumbers(guids, numbers, type);
      if (!isNotFail(status)) return false;
    } catch {
      return false;
    }
    this.toastNotificationsService.openSuccess(`Business numbers successfully ${type}ed`);
    return true;
  }

  async listGuids(): Promise<string[]> {
    const users = await firstValueFrom(this.userActionsController.usersSelected$);
    return users.map(({ userGuid }) => userGuid);
  }
}
