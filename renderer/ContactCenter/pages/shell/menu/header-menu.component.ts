/*
 * Gathers what the main menu depends on and leaves the choice of entries to `listHeaderEntries`.
 * The URL, the user's rights and the subscription limits are signals that flow into `entries`, so
 * a change to one of them rebuilds the list. The template then picks a component for each entry:
 * one with `rows` opens a submenu, and the others are plain links. Entries are tracked by label,
 * so the labels at the top level have to be unique.
 */
import { Component, computed, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AccessControlService } from '@core/access-control/access-control.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { IPC_PLATFORM, isDesktopPlatform, WINDOW_CONFIG } from '@core/platform/window';
import { LegacyRoutePaths } from '@core/routing/route-paths.model';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import { canViewLegacyPage } from '@data/access/can-view-legacy-page.model';
import { IntegrationsAccessControlService } from '@data/access/integrations-access-control.service';
import { ReportAccessControlService } from '@data/access/report-access-control.service';
import { StatusesAccessControlService } from '@data/access/statuses-access-control.service';
import { UserAccessControlService } from '@data/access/user-access-control.service';
import { shouldShowOnboarding } from '@ui-kit/onboarding/feature-hints.model';
import { ScrollStripComponent } from '@ui-kit/scroll/scroll-strip.component';
import { HeaderItemComponent } from './header-item.component';
import { HeaderMenuItemComponent } from './header-menu-item.component';
import { type HeaderRights, listHeaderEntries } from './header-menu.model';

/** The main menu. Shows the entries that the user may open, and highlights the current page. */
@Component({
  selector: 'app-header-menu',
  imports: [HeaderItemComponent, HeaderMenuItemComponent, ScrollStripComponent],
  template: `
    <app-scroll-strip dark>
      <div class="entries">
        @for (entry of entries(); track entry.label) {
          @if (entry.rows) {
            <app-header-menu-item [entry]="entry" />
          } @else {
            <app-header-item [entry]="entry" />
          }
        }
      </div>
    </app-scroll-strip>
  `,
  styles: `
    app-scroll-strip {
      margin: -4px;
    }
    .entries {
      display: flex;
      padding: 4px; /* Space for the focus ring of the entries */
      gap: var(--space-xs);
    }
  `,
  host: { role: 'navigation', 'aria-label': 'Main menu' },
})
export class HeaderMenuComponent {
  private readonly router = inject(Router);
  private readonly config = inject(WINDOW_CONFIG);
  /**
   * Determined once, since the platform can't change while the application runs.
   */
  private readonly isDesktop = isDesktopPlatform(inject(IPC_PLATFORM));
  private readonly accessControlService = inject(AccessControlService);
  private readonly autodialerAccessControlService = inject(AutodialerAccessControlService);
  private readonly integrationsAccessControlService = inject(IntegrationsAccessControlService);
  private readonly reportAccessControlService = inject(ReportAccessControlService);
  private readonly statusesAccessControlService = inject(StatusesAccessControlService);
  private readonly userAccessControlService = inject(UserAccessControlService);

  /**
   * Feeds the check for feature hints below, so a hint can appear or vanish when the limits in the
   * configuration change.
   */
  private readonly limits = inject(ConfigStateQuery).selectSignal(
    ({ subscriptionLimits }) => subscriptionLimits,
  );
  /**
   * Without the signal read, this computed would have no dependencies and would return the first
   * URL forever, which would freeze the highlighting in the menu.
   */
  private readonly url = computed(() => {
    this.router.lastSuccessfulNavigation(); // Recompute on navigation, because `url` isn't a signal
    return this.router.url;
  });
  /**
   * Asks the access services for each right anew whenever a signal that they read changes. Typing
   * the result as `HeaderRights` makes the compiler report a right that is added to the model but
   * not filled in here.
   */
  private readonly rights = computed((): HeaderRights => {
    // Legacy pages have no access service of their own here; their path decides which permission
    // is checked.
    const mayViewLegacy = (path: string) => canViewLegacyPage(path, this.accessControlService);
    return {
      supervisor: this.accessControlService.isAllowed('view', 'contactcenter:supervisor'),
      reports: this.reportAccessControlService.mayViewPage(),
      powerDialer: this.autodialerAccessControlService.mayViewPage(),
      callFlow: mayViewLegacy(LegacyRoutePaths.callFlow),
      numbers: mayViewLegacy(LegacyRoutePaths.numbers),
      members: this.userAccessControlService.mayViewUsers(),
      roles: this.accessControlService.isAllowed('view', 'roles'),
      statuses: this.statusesAccessControlService.mayView(),
      api: this.integrationsAccessControlService.mayViewApi(),
      crm: this.integrationsAccessControlService.mayViewCrm(),
      account: mayViewLegacy(LegacyRoutePaths.account),
    };
  });

  /**
   * Rebuilds the complete list after every navigation, even if only the highlighting changes. That
   * stays cheap because `rights` is cached separately and isn't recalculated for a new URL.
   */
  protected readonly entries = computed(() =>
    listHeaderEntries({
      url: this.url(),
      rights: this.rights(),
      isDesktop: this.isDesktop,
      // Called synchronously while the entries are built, so `limits` is tracked as a dependency
      // of `entries`. It isn't called for features whose entry the user may not open, because the
      // right is checked first.
      hasHint: (featureId) => shouldShowOnboarding(this.limits(), this.config, featureId),
    }),
  );
}
