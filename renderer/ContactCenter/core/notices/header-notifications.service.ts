import { inject, Service } from '@angular/core';
import { CookieService } from '@core/platform/cookie.service';
import { HeaderNotificationType } from './header-notification.model';
import { timezoneOffsetCookieName } from './header-notifications-api.service';
import { HeaderNotificationsStore } from './header-notifications.store';

@Service()
export class HeaderNotificationsService {
  private readonly cookieService = inject(CookieService);
  private readonly headerNotificationsStore = inject(HeaderNotificationsStore);

  /**
   * Closes the notice. If it still applies, it reappears when the notices are loaded again. The
   * time zone notice only reappears after the next login.
   */
  emitClose(type: HeaderNotificationType): void {
    if (type === HeaderNotificationType.Timezone) {
      this.cookieService.delete(timezoneOffsetCookieName, '/');
    }
    this.removeNotification(type);
  }

  removeNotification(type: HeaderNotificationType): void {
    this.headerNotificationsStore.remove(type);
  }

  /** Call this after changing the user's profile, because the change may add or remove notices. */
  async syncNotifications(): Promise<void> {
    await this.headerNotificationsStore.init();
  }
}
