/*
 * Runs the members page around the guid in the URL. Each new guid becomes the active user in the
 * store, and from there `hasOpenMember` decides, together with the current selection, whether the
 * side panel is shown. If the guid belongs to a member who no longer exists, the page returns to
 * the plain list. Opening, clicking or selecting a member also collapses the softphone.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { CookieService } from '@core/platform/cookie.service';
import { membersRouteNames, membersRouting } from '@core/routing/members-routing';
import { RolesQuery } from '@data/roles/roles.query';
import { UsersQuery } from '@data/users/users.query';
import { UsersService } from '@data/users/users.service';
import { PanelLoaderComponent } from '@ui-kit/loaders/panel-loader.component';
import { PageNotificationComponent } from '@ui-kit/page-notification/page-notification.component';
import { WebphoneThirdMethodsController } from '@webphone/controllers/webphone-third-methods.controller';
import type { WebphoneItemSize } from '@webphone/panel/ui-state/webphone-ui-state.store';
import { WebphoneComponent } from '@webphone/panel/webphone.component';
import { filter, map, merge } from 'rxjs';
import { UserActionsController } from '../actions/user-actions.controller';
import { MembersListHeaderComponent } from './members-list-header.component';
import { MembersListRightPanelComponent } from './members-list-right-panel.component';
import { UsersSelectorWithFiltersComponent } from './users-selector-with-filters.component';

const LEGACY_COOKIE = 'members-legacy-banner';
/**
 * 12 hours, or 43,200 seconds, after which the cookie expires and a new visit shows the notice
 * again.
 */
const LEGACY_PAUSE_SEC = 12 * 3600;

/** Lists the company's members, and shows details or bulk operations in a side panel. */
@Component({
  selector: 'app-members-list-page',
  imports: [
    MembersListHeaderComponent,
    MembersListRightPanelComponent,
    PageNotificationComponent,
    PanelLoaderComponent,
    UsersSelectorWithFiltersComponent,
    WebphoneComponent,
  ],
  templateUrl: './members-list-page.component.html',
  styleUrl: './members-list-page.component.scss',
  host: {
    '[class.with-panel]': 'isPanelShown()',
    '[class.with-large-softphone]': "webphoneState() === 'large'",
  },
})
export class MembersListPageComponent {
  private readonly cookieService = inject(CookieService);
  private readonly membersRouting = inject(membersRouting);
  private readonly router = inject(Router);
  private readonly usersQuery = inject(UsersQuery);

  protected readonly webphoneState = signal<WebphoneItemSize>('small');
  private readonly selectedUsers = toSignal(inject(UserActionsController).usersSelected$, {
    initialValue: [],
  });
  /**
   * False while users load, so the panel doesn't open for a member whose data isn't there yet. An
   * empty string stands in for a missing active id.
   */
  private readonly hasOpenMember = this.usersQuery.selectSignal(
    (users) => !users.getValue().loading && !!users.getExistingUser(users.getActiveId() ?? ''),
  );
  protected readonly isPanelShown = computed(
    () => this.hasOpenMember() || this.selectedUsers().length > 0,
  );

  private readonly hasLegacy = toSignal(this.usersQuery.hasLegacy$);
  /**
   * The cookie is read once, when the page is created. After that, only `closeNotice` changes this
   * signal.
   */
  private readonly isNoticeClosed = signal(this.cookieService.get(LEGACY_COOKIE) !== null);
  protected readonly isNoticeShown = computed(() => this.hasLegacy() && !this.isNoticeClosed());
  protected readonly isInviting = this.usersQuery.selectSignal(
    (users) => users.getValue().bulkInviteInProgress,
  );

  /**
   * The setup belongs in the constructor because `inject`, `toSignal`, `effect` and
   * `takeUntilDestroyed` without arguments need an injection context.
   */
  constructor() {
    inject(AnalyticsScreen).value = AnalyticsScreenName.Members;
    inject(AnalyticsService).sendPageView(AnalyticsScreenName.Members);
    void inject(RolesQuery).refresh();
    this.usersQuery.keepLegacyFlagsCurrent();
    const usersService = inject(UsersService);
    // The router keeps this page when only the guid in the URL changes. If the URL has no guid, no
    // member is open.
    const guid$ = inject(ActivatedRoute).paramMap.pipe(
      map((params) => params.get(membersRouteNames.id) || null),
    );
    // A null guid is passed on too, so going back to the plain list also closes the open member.
    guid$.pipe(takeUntilDestroyed()).subscribe((guid) => usersService.setActive(guid));
    const guid = toSignal(guid$);
    // Requires the cache, because before the users are loaded each guid would look deleted and a
    // direct link to a member would be redirected.
    const isMemberDeleted = this.usersQuery.selectSignal(
      (users) => !!guid() && users.getHasCache() && !users.getExistingUser(guid() ?? ''),
    );
    // Only `isMemberDeleted` should trigger this effect, so signals read during the navigation are
    // not tracked.
    effect(() => {
      if (isMemberDeleted()) untracked(() => void this.openList());
    });

    // The large softphone hides the panel, so opening or selecting a member collapses the
    // softphone.
    const webphoneThirdMethodsController = inject(WebphoneThirdMethodsController);
    const { cardClicked$, selection$ } = inject(UserActionsController);
    // Becomes a boolean so that `filter(Boolean)` below drops an emptied selection, just as it
    // drops a null guid. Clearing the selection or closing a member therefore doesn't collapse the
    // softphone.
    const isSelecting$ = selection$.pipe(map(({ size }) => size > 0));
    merge(guid$, cardClicked$, isSelecting$)
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(() => void webphoneThirdMethodsController.collapse());
  }

  /**
   * Replaces the history entry, so that the Back button doesn't lead to the deleted member's URL
   * and straight into another redirect.
   */
  private async openList(): Promise<void> {
    await this.router.navigate([...this.membersRouting.view], { replaceUrl: true });
  }

  /**
   * The cookie keeps the notice closed on later visits. The signal hides it now, since nothing
   * watches the cookie.
   */
  protected closeNotice(): void {
    this.cookieService.set(LEGACY_COOKIE, '1', { path: '/', maxAgeSec: LEGACY_PAUSE_SEC });
    this.isNoticeClosed.set(true);
  }
}
