/*
 * Gathers what the menu template needs to decide which entries to show and where they lead. The
 * current user and the config document arrive as signals, and permissions, manager links and the
 * referral entry are derived from them or from services, so the entries follow changes while the
 * menu exists. Clicks go through small handlers to the analytics, guide and logout services. The
 * Material menu itself is handed out to the component that holds the trigger.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatMenu, MatMenuContent, MatMenuItem } from '@angular/material/menu';
import { RouterLink, RouterLinkActive } from '@angular/router';
import { AnalyticsTabName } from '@core/analytics/analytics-names.model';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { IPC_PLATFORM, isDesktopPlatform, WINDOW_CONFIG } from '@core/platform/window';
import { LogoutService } from '@core/routing/logout.service';
import { PROFILE_PATH, SETTINGS_PATH } from '@core/routing/user-paths';
import { ProfileAccessService } from '@data/access/profile-access.service';
import { UserIconComponent } from '@data/people/user-icon.component';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { InlineManualController } from '@data/walkthrough/inline-manual.controller';
import {
  IconExternalLinkComponent,
  IconSettingsComponent,
  IconSignOutComponent,
} from '@ui-kit/icons/icons.component';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { getManagerLinks } from './manager-links.model';

/** The signed-in user's menu, with links to the profile and the settings, and a logout button. */
@Component({
  selector: 'app-user-menu',
  imports: [
    CutTextDirective,
    IconExternalLinkComponent,
    IconSettingsComponent,
    IconSignOutComponent,
    MatMenu,
    MatMenuContent,
    MatMenuItem,
    NgTemplateOutlet,
    PopupBodyDirective,
    RouterLink,
    RouterLinkActive,
    TooltipDirective,
    UserIconComponent,
  ],
  templateUrl: './sub-menu.component.html',
  styleUrl: './sub-menu.component.scss',
})
export class SubMenuComponent {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly config = inject(WINDOW_CONFIG);
  private readonly inlineManualController = inject(InlineManualController);
  private readonly logoutService = inject(LogoutService);
  private readonly profileAccessService = inject(ProfileAccessService);
  /**
   * Both the manager links and the referral entry read this signal, so a new config document
   * updates them together.
   */
  private readonly document = inject(ConfigStateQuery).selectSignal((config) => config.getValue());

  protected readonly profilePath = inject(PROFILE_PATH);
  protected readonly settingsPath = inject(SETTINGS_PATH);
  /**
   * Worked out once, when the component is created. It is a plain value and not a signal.
   */
  protected readonly isDesktop = isDesktopPlatform(inject(IPC_PLATFORM));
  /**
   * Undefined until the query first emits, so `getFullUserName` must accept a missing user.
   */
  protected readonly user = toSignal(inject(UsersQuery).current$);
  protected readonly name = computed(() => getFullUserName(this.user()));
  /**
   * Viewing and editing are separate permissions, so one can be granted without the other.
   */
  protected readonly mayViewProfile = computed(() => this.profileAccessService.mayViewProfile());
  protected readonly mayEditProfile = computed(() => this.profileAccessService.mayEditProfile());
  /**
   * For a TenantAdmin, the tenant link is empty and the user link is the base URL followed by
   * "/Manage/AuthRedirect", with no query. A ResellerUser of tenant T7 gets "?InstanceId=T7" added
   * to it.
   */
  protected readonly managerLinks = computed(() =>
    getManagerLinks(this.document(), this.config.webuiBaseUrl),
  );
  /**
   * Needs both the guide script and the reseller's policy. The comparison with `true` means that a
   * missing policy hides the entry.
   */
  protected readonly hasReferral = computed(
    () =>
      this.inlineManualController.hasInlineManual &&
      this.document().resellerPolicies?.ReferAFriend === true,
  );

  /** Public, because the button that opens the menu is in another component. */
  readonly menu = viewChild.required(MatMenu);

  protected sendEvent(): void {
    this.analyticsService.sendEvent('Nav_GotoProfile', this.analyticsScreen.value, {
      Tab: AnalyticsTabName.Menu,
    });
  }

  /**
   * The fallback covers a config without an `inlineManual` section. If the section exists, it must
   * contain `topics`. An exception from reading it is caught below, like one from the script.
   */
  protected activateRefer(): void {
    try {
      this.inlineManualController.activateTopic(
        this.config.inlineManual?.topics.referAFriend ?? '',
      );
    } catch (error) {
      // A third-party script shows the guide for referring a friend. If the script fails, the rest
      // of the menu must still work.
      console.error('[SubMenuComponent.ActivateRefer]:', error);
    }
  }

  /**
   * Starts the logout and returns without waiting for it to finish.
   */
  protected logOut(): void {
    void this.logoutService.logOut();
  }
}
