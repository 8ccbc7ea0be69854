import { inject, Service } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { CookieService } from '@core/platform/cookie.service';
import { BaseQueryEntity } from '@core/store/base-query-entity';
import type { Observable } from 'rxjs';
import {
  findMostUrgentNotice,
  type HeaderNotification,
  type HeaderNotificationType,
} from './header-notification.model';
import { timezoneOffsetCookieName } from './header-notifications-api.service';
import { HeaderNotificationsStore } from './header-notifications.store';

@Service()
export class HeaderNotificationsQuery extends BaseQueryEntity<
  HeaderNotification,
  object,
  HeaderNotificationType
> {
  private readonly cookieService = inject(CookieService);

  /**
   * The notice to show in the header. The page itself creates notices about new releases and
   * changed rights, so these can appear before the backend's notices have loaded.
   */
  readonly firstActual$: Observable<HeaderNotification | undefined> = toObservable(
    this.selectSignal((notices) =>
      findMostUrgentNotice(
        notices.getAll(),
        this.cookieService.get(timezoneOffsetCookieName) !== null,
      ),
    ),
  );

  constructor() {
    const headerNotificationsStore = inject(HeaderNotificationsStore);
    super(headerNotificationsStore, (options) => headerNotificationsStore.init(options));
  }
}
