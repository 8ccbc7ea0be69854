/*
 * Translates the current route into the address of a web console page and gives it to the iframe,
 * and passes the messages of framed pages to `ConsoleMessagesService`. Each change of the route's
 * path goes through `openFrame`, which finds the page, checks access, builds the address and only
 * then updates the frame, the loading state and the analytics screen. One instance serves all
 * pages, so its signals carry over from one page to the next. Both subscriptions end when the
 * component is destroyed.
 */
import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { DomSanitizer, type SafeResourceUrl } from '@angular/platform-browser';
import { ActivatedRoute, Router } from '@angular/router';
import { AccessControlService } from '@core/access-control/access-control.service';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW, WINDOW_CONFIG } from '@core/platform/window';
import { PostMessageReceiverService } from '@core/post-message/post-message-receiver.service';
import { LegacyRoutePaths } from '@core/routing/route-paths.model';
import { ToastNotificationsService } from '@core/toasts/toast-notifications.service';
import { canViewLegacyPage } from '@data/access/can-view-legacy-page.model';
import { ProfileAccessService } from '@data/access/profile-access.service';
import { ConsoleFrameDirective } from '@ui-kit/directives/console-frame.directive';
import { InlineLoaderMediumComponent } from '@ui-kit/loaders/inline-loader.component';
import { RecordPlayerComponent } from '@widgets/recordings/record-player.component';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import { ConsoleMessagesService } from './console-messages.service';
import { buildFrameAddress, findTarget } from './frame-address.model';

/**
 * Shows a web console page in an iframe. The desktop app opens these pages in the external browser
 * instead.
 */
@Component({
  selector: 'app-legacy-page',
  imports: [
    ConsoleFrameDirective,
    InlineLoaderMediumComponent,
    RecordPlayerComponent,
    WebphoneComponent,
  ],
  templateUrl: './legacy-page.component.html',
  styleUrl: './legacy-page.component.scss',
})
export class LegacyPageComponent {
  private readonly accessControlService = inject(AccessControlService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly config = inject(WINDOW_CONFIG);
  private readonly configStateQuery = inject(ConfigStateQuery);
  private readonly domSanitizer = inject(DomSanitizer);
  private readonly profileAccessService = inject(ProfileAccessService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly toastNotificationsService = inject(ToastNotificationsService);

  /**
   * Null until a first page has passed all checks in `openFrame`.
   */
  protected readonly safeFrameSrc = signal<SafeResourceUrl | null>(null);
  protected readonly isLoading = signal(true);
  protected readonly webphoneState = signal<'small' | 'large'>('small');

  constructor() {
    // Clears the screen name until `openFrame` has accepted a page and sets that page's name.
    this.analyticsScreen.value = '';
    // `url` doesn't emit if only the query or the fragment changes, so the iframe isn't reloaded.
    this.route.url
      .pipe(takeUntilDestroyed())
      .subscribe((segments) => this.openFrame(segments.map(({ path }) => path)));

    // These calls to `inject` must stay in the constructor, because they need its injection
    // context. `openFrame` may already have run by now, since `url` emits its current value on
    // subscription, but it uses only fields that are initialized before the constructor body.
    const postMessageReceiverService = inject(PostMessageReceiverService);
    const consoleMessagesService = inject(ConsoleMessagesService);
    postMessageReceiverService.initPostmessageSync(inject(WINDOW));
    postMessageReceiverService.subject$
      .pipe(takeUntilDestroyed())
      .subscribe((message) => void consoleMessagesService.handleMessage(message));
  }

  /**
   * The first segment selects the page and the others are appended to its path: `['team',
   * 'groups']` gives the page `team` and the sub-path `['groups']`, which leads to
   * `/Veranta/team/groups`. Without segments, `page` is an empty string.
   */
  private openFrame([page = '', ...subPath]: string[]): void {
    const target = findTarget(page);
    if (!target) return;
    // Checked before the address is built, so that a page the user may not view never reaches the
    // iframe. The user gets an error toast and is sent to the start page.
    if (!this.mayView(page)) {
      this.toastNotificationsService.openDefaultAccessError();
      void this.router.navigateByUrl('/');
      return;
    }
    // The router updates the snapshot before `url` emits, so the query and the fragment belong to
    // the same navigation as the segments.
    const { queryParamMap, fragment } = this.route.snapshot;
    const { managerInfo, authInfo } = this.configStateQuery.getValue();
    // A query name is passed once, with its first value. The managed user is set only if both
    // `managerInfo` and `authInfo` exist; the address then ends with that user's `InstanceId` and
    // `UserId`. Otherwise these two parameters aren't added.
    const address = buildFrameAddress({
      webuiBaseUrl: this.config.webuiBaseUrl,
      target,
      subPath,
      query: queryParamMap.keys.map((name) => [name, queryParamMap.get(name) ?? '']),
      fragment,
      managedUser: managerInfo && authInfo ? authInfo : null,
    });
    // Null means that the sub-path contains a "." or ".." segment. The frame, the loading state
    // and the screen name then stay as they are.
    if (!address) return;
    // This is safe because `buildFrameAddress` only returns URLs of the web console.
    this.safeFrameSrc.set(this.domSanitizer.bypassSecurityTrustResourceUrl(address));
    // Needed for every new address, because the initial value covers only the first page that this
    // instance shows.
    this.isLoading.set(true);
    this.analyticsScreen.value = target.screen;
  }

  /**
   * The settings page depends on the right to edit the profile. All other pages share the general
   * rule in `canViewLegacyPage`.
   */
  private mayView(page: string): boolean {
    if (page === LegacyRoutePaths.settings) return this.profileAccessService.mayEditProfile();
    return canViewLegacyPage(page, this.accessControlService);
  }
}
