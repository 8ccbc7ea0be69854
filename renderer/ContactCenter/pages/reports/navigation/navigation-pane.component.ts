/*
 * Turns the report profiles into tabs and answers a click on a tab by navigating, not by changing
 * local state. The chosen profile's id goes into the URL, and the highlight follows the
 * activeReportId input, so it moves once the parent passes the new id. The tab list works with
 * indexes, so both conversions, from id to index and back, rely on the tabs having the same order
 * as reportProfiles. A refresh is recorded in analytics and handed to the parent, which has to do
 * the loading.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { Router } from '@angular/router';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { WINDOW_CONFIG } from '@core/platform/window';
import { RoutePaths } from '@core/routing/route-paths.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { isReportProfileDisabled, type ReportProfile } from '@data/reports/report-profile.model';
import { IconSandClockComponent } from '@ui-kit/icons/icons.component';
import { isFeatureUpcoming, shouldShowOnboarding } from '@ui-kit/onboarding/feature-hints.model';
import { OnboardingComponent } from '@ui-kit/onboarding/onboarding.component';
import { TabListComponent } from '@ui-kit/tabs/tab-list.component';
import type { TabListTab } from '@ui-kit/tabs/tab-list.model';
import { RefreshButtonComponent } from './refresh-button.component';
import { tabReportId } from './tab-report-id.model';

/** Shows a tab for each report, and a button that reloads the active report. */
@Component({
  selector: 'app-navigation-pane',
  imports: [RefreshButtonComponent, TabListComponent],
  template: `
    <app-tab-list [tabs]="tabs()" [selected]="currentTabIndex()" (tabSelected)="openReport($event)">
      @if (isRefreshButtonShown()) {
        <app-refresh-button [lastUpdate]="lastUpdate()" (refresh)="refresh()" />
      }
    </app-tab-list>
  `,
})
export class NavigationPaneComponent {
  readonly activeReportId = input<string | null>(null);
  readonly reportProfiles = input<readonly ReportProfile[]>([]);
  readonly isRefreshButtonShown = input(false, { transform: booleanAttribute });
  /** The time when the visible data was loaded. */
  readonly lastUpdate = input<IsoText | null>(null);
  readonly refreshReport = output();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly config = inject(WINDOW_CONFIG);
  private readonly router = inject(Router);
  private readonly limits = inject(ConfigStateQuery).selectSignal(
    ({ subscriptionLimits }) => subscriptionLimits,
  );

  /**
   * Is -1 when the id is null or matches no profile, for example while the list of profiles is
   * still empty.
   */
  protected readonly currentTabIndex = computed(() =>
    this.reportProfiles().findIndex(({ id }) => id === this.activeReportId()),
  );
  /**
   * Mapping one to one keeps the indexes valid for openReport. Because toTab reads the limits
   * signal, the tabs are also rebuilt when the subscription limits change, not just when the
   * profiles do.
   */
  protected readonly tabs = computed(() =>
    this.reportProfiles().map((profile) => this.toTab(profile)),
  );

  protected openReport(index: number): void {
    const profile = this.reportProfiles()[index];
    // An index outside the list, including -1, gives undefined here, so this stops the navigation
    // before an id is read.
    if (!profile) throw new Error('Unknown profile is selected');
    void this.router.navigate(['/', RoutePaths.reports, profile.id]);
  }

  protected refresh(): void {
    this.analyticsService.sendEvent('Refresh', this.analyticsScreen.value);
    this.refreshReport.emit();
  }

  private toTab(profile: ReportProfile): TabListTab {
    const { id, name, description, onboardingId: featureId } = profile;
    const isUpcoming = isFeatureUpcoming(this.config, featureId);
    const disabled = isReportProfileDisabled(profile, isUpcoming);
    // A disabled tab gets no onboarding hint: the check stops at the first operand and
    // shouldShowOnboarding isn't called.
    const isNew = !disabled && shouldShowOnboarding(this.limits(), this.config, featureId);
    const inputs = { featureId, color: 'light' };
    // The contentId must equal the id of the element that holds the results, so both sides have to
    // build it with tabReportId; a profile id of "calls" gives "calls__report". A tab that is
    // disabled for another reason than being upcoming has no tooltipForDisabled.
    return {
      id,
      contentId: tabReportId(id),
      label: name,
      disabled,
      icons: disabled ? [{ id: 'disabled', icon: IconSandClockComponent }] : [],
      slots: isNew ? [{ component: OnboardingComponent, inputs }] : [],
      tooltip: description,
      tooltipForDisabled: isUpcoming ? 'Coming soon' : undefined,
    };
  }
}
