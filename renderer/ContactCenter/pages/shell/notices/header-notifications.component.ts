/*
 * Turns the query's first current notice into a signal for the template and gives the template the
 * values and actions that go with it: the brand, the default URL, the profile paths and three
 * click handlers. The component makes no decisions of its own. Permission checks, analytics,
 * reloading and updating are all passed on to the injected services.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { rendererEnvironment } from '@core/environment/environment';
import { HeaderNotificationsQuery } from '@core/notices/header-notifications.query';
import { LocationService } from '@core/platform/location.service';
import { WINDOW_CONFIG } from '@core/platform/window';
import { PROFILE_PATH } from '@core/routing/user-paths';
import { VersionUpdateService } from '@core/version-update/version-update.service';
import { ProfileAccessService } from '@data/access/profile-access.service';
import { HeaderNotificationItemComponent } from '@ui-kit/header-notification/header-notification-item.component';
import { ManagerSessionComponent } from './manager-session.component';

/** Shows the most urgent notice above the header. */
@Component({
  selector: 'app-header-notifications',
  imports: [HeaderNotificationItemComponent, ManagerSessionComponent, RouterLink],
  templateUrl: './header-notifications.component.html',
  // Extend the background colour to the edges of the window, which can be wider than the page.
  styles: `
    app-header-notification-item {
      border-image: linear-gradient(var(--ground) 0 0) fill 0 / 0 / 0 100vmax;
    }
  `,
})
export class HeaderNotificationsComponent {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly locationService = inject(LocationService);
  private readonly profileAccessService = inject(ProfileAccessService);
  private readonly versionUpdateService = inject(VersionUpdateService);

  protected readonly brand = rendererEnvironment.brand;
  protected readonly defaultUrl = inject(WINDOW_CONFIG).defaultUrl;
  protected readonly profilePath = inject(PROFILE_PATH);
  /**
   * Field initialisers run from top to bottom, so this line must stay below `profilePath`. Above
   * it, the path would start with "undefined".
   */
  protected readonly editProfilePath = `${this.profilePath}/edit`;

  /**
   * Undefined until the query first emits, so the template must cope with having no notice. The
   * subscription ends when the component is destroyed.
   */
  protected readonly notice = toSignal(inject(HeaderNotificationsQuery).firstActual$);
  /**
   * The check runs inside `computed`, so the result follows the signals that the service reads.
   */
  protected readonly mayEditProfile = computed(() => this.profileAccessService.mayEditProfile());

  /**
   * Only records the event. It doesn't navigate.
   */
  protected sendEvent(): void {
    this.analyticsService.sendEvent('EmergencyAddress_GoToProfile', '');
  }

  protected reload(): void {
    this.locationService.reload();
  }

  protected updatePlatform(): void {
    this.versionUpdateService.updatePlatform();
  }
}
