import { inject, Service } from '@angular/core';
import { IPC_PLATFORM } from '../platform/window';
import { ToastNotificationsService } from '../toasts/toast-notifications.service';

@Service()
export class VersionUpdateService {
  private readonly ipcPlatform = inject(IPC_PLATFORM);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  versionIsUpdated(): void {
    this.toastNotificationsService.openSuccess('Update completed successfully');
  }

  /** Quits the application and installs the new release, which has already been downloaded. */
  updatePlatform(): void {
    this.ipcPlatform?.updater.updatePlatform();
  }
}
