import { inject, Service } from '@angular/core';
import { CookieService } from '@core/platform/cookie.service';
import { HeaderNotificationType } from './header-notification.model';
import { timezoneOffsetCookieName } from './header-notifications-api.service';
import { HeaderNotificationsStore } from './header-notifications.store';

@Service()
export class HeaderNotificationsService {
  private readonly cookieService = inject(CookieService);
  private readonly headerNotificationsStore = inject(HeaderNotificationsStore);

  /** Closes a notice until the next synchronization, or until the next login for the time zone. */
  emitClose(type: HeaderNotificationType): void {
    if (type === HeaderNotificationType.Timezone) {
      this.cookieService.delete(timezoneOffsetCookieName, '/');
    }
    this.removeNotification(type);
  }

  removeNotification(type: HeaderNotificationType): void {
    this.headerNotificationsStore.remove(type);
  }

  /** To be called after changes of the user's profile, which the notices may be about. */
  async syncNotifications(): Promise<void> {
    await this.headerNotificationsStore.init();
  }
}
