import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import type { NavigationError } from '@angular/router';
import { LocationService } from '../platform/location.service';
import { ToastNotificationsService } from '../toasts/toast-notifications.service';

/**
 * Shows a toast when the code of a page can't be loaded, for example because the web server has
 * been updated and no longer has the files of the old version.
 */
@Service()
export class NavigationErrorService {
  private readonly location = inject(Location);
  private readonly locationService = inject(LocationService);
  private readonly toast = inject(ToastNotificationsService);
  private lastToast = '';

  report({ url }: NavigationError): void {
    const openFailedPage = () => {
      this.location.go(url);
      this.locationService.reload();
    };
    this.toast.close(this.lastToast);
    this.lastToast = this.toast.openError('This page could not be opened.', {
      action: { label: 'Reload', handler: openFailedPage },
    });
  }
}
