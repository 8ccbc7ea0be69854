import { inject, Service } from '@angular/core';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { navigateToUrl } from '@core/utils/navigate-to-url';
import { CommunicationsService } from '@data/communications/communications.service';
import { RecordAccessService } from './record-access.service';

/**
 * Downloads and deletes recordings, after checking that the user still has access. Each method
 * returns whether it succeeded, and shows a toast on failure.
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
      return false; // The failed check is already logged and shown
    }
    if (hasAccess) return action();
    this.toast.openDefaultAccessError();
    return false;
  }
}
