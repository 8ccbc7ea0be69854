/*
 * Keeps the header's notices, keyed by type, from three sources: the backend's list, the signal
 * that rights have changed, and the data about a new release. A load replaces the whole list, so
 * `init` has to put the page's own notices back afterwards.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReloadTriggerService } from '@core/realtime/reload-trigger.service';
import { BaseEntityStore } from '@core/store/base-entity-store';
import { type LoadOptions, runLoad } from '@core/store/run-load';
import { VersionUpdateQuery } from '@core/version-update/version-update.query';
import {
  createHeaderNotification,
  type HeaderNotification,
  HeaderNotificationType,
} from './header-notification.model';
import { HeaderNotificationsApiService } from './header-notifications-api.service';

/** Stores the notices from the backend, and adds notices about new releases and changed rights. */
@Service()
export class HeaderNotificationsStore extends BaseEntityStore<
  HeaderNotification,
  object,
  HeaderNotificationType
> {
  private readonly headerNotificationsApiService = inject(HeaderNotificationsApiService);
  private readonly versionUpdateQuery = inject(VersionUpdateQuery);

  constructor() {
    super({}, { name: 'header-notifications', idKey: 'type' });
    inject(ReloadTriggerService)
      .on('rights')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.addAccessNotice());
    // This can also emit when there is no release data. `addReleaseNotice` reads the current value
    // again and then adds nothing.
    this.versionUpdateQuery
      .select(({ data }) => data?.newReleaseData)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.addReleaseNotice());
  }

  /** Loads the notices from the backend. Closed notices reappear if they still apply. */
  init(options?: LoadOptions): Promise<boolean> {
    const loadTypes = () => this.headerNotificationsApiService.loadUserNotifications();
    // Read before the request starts, so that a notice added while it is running can be told apart
    // from an older one.
    const hadAccessNoticeBeforeLoad = this.hasAccessNotice();
    const replaceNotices = (types: readonly HeaderNotificationType[]) => {
      // This must run before `set`, which discards the current notices. If rights change during
      // the load, the response may not reflect that yet, so the notice is kept. An access notice
      // from before the load stays only if the backend still lists it.
      const hasNewAccessNotice = !hadAccessNoticeBeforeLoad && this.hasAccessNotice();
      this.set(types.map(createHeaderNotification));
      if (hasNewAccessNotice) this.addAccessNotice();
      // The release notice depends on the page's own data, so it returns after each successful
      // load, even if the user has closed it.
      this.addReleaseNotice();
    };
    return runLoad(this, loadTypes, replaceNotices, options);
  }

  private hasAccessNotice(): boolean {
    return this.getEntity(HeaderNotificationType.AccessUpdated) !== undefined;
  }

  private addAccessNotice(): void {
    this.add(createHeaderNotification(HeaderNotificationType.AccessUpdated));
  }

  private addReleaseNotice(): void {
    if (!this.versionUpdateQuery.getValue().data?.newReleaseData) return;
    this.add(createHeaderNotification(HeaderNotificationType.AppUpdate));
  }
}
