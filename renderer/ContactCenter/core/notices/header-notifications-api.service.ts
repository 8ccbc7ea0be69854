/*
 * Loads the types of the user's notices with an authorised GET request. The clock cookie decides
 * whether the request has a `timezone` parameter, so deleting that cookie also changes what later
 * loads send.
 */
import { inject, Service } from '@angular/core';
import { RestApiService } from '@core/http/rest-api.service';
import { CookieService } from '@core/platform/cookie.service';
import type { HeaderNotificationType } from './header-notification.model';

/** The login page sets this cookie if the computer's clock doesn't match the user's time zone. */
export const timezoneOffsetCookieName = '_bv_timezoneOffset';

@Service()
export class HeaderNotificationsApiService extends RestApiService {
  protected readonly serviceLogName = 'HeaderNotificationsApiService';
  private readonly cookieService = inject(CookieService);

  loadUserNotifications(): Promise<HeaderNotificationType[]> {
    // If the cookie is missing or empty, the parameter is left out rather than sent without a
    // value.
    const timezone = this.cookieService.get(timezoneOffsetCookieName);
    return this.send('loadUserNotifications', 'GET', ['getNotificationsUrl'], {
      params: timezone ? { timezone } : {},
    });
  }
}
