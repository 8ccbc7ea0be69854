import { inject, Service } from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { navigateToUrl } from '@core/utils/navigate-to-url';
import { CommunicationsService } from '@data/communications/communications.service';
import { RecordAccessService } from './record-access.service';

/**
 * Downloads and deletes recordings. First checks whether the user still has access. Each method
 * returns true on success. On failure, it shows a toast and returns false.
 */
@Service()
export class PlayerController {
  private readonly communicationsService = inject(CommunicationsService);
  private readonly recordAccessService = inject(RecordAccessService);
  private readonly toast = inject(ToastNotificationsService);

  downloadRecord(requestGuid: string, url: string): Promise<boolean> {
    return this.withAccessCheck(requestGuid, () => {
      const isOpened = navigateToUrl(url);
      if (!isOpened) this.toast.openDefaultError();
      return isOpened;
    });
  }

  deleteRecord(requestGuid: string): Promise<boolean> {
    return this.withAccessCheck(requestGuid, () =>
      this.communicationsService.deleteRequestRecord(requestGuid),
    );
  }

  private async withAccessCheck(
    requestGuid: string,
    action: () => boolean | Promise<boolean>,
  ): Promise<boolean> {
    let hasAccess: boolean;
    try {
      hasAccess = await this.recordAccessService.checkAccess(requestGuid);
    } catch {
      return false; // `checkAccess` has already logged the error and shown a toast
    }
    if (hasAccess) return action();
    this.toast.openDefaultAccessError();
    return false;
  }
}
