/*
 * Chooses what the reports page shows from two sources: the id in the URL and the loaded report
 * profiles. An available id shows the report. If profiles exist but the id isn't available, the
 * loading view stays while the effect in the constructor redirects. With no profiles and no load
 * in progress, the user can retry. The component also provides the paging, view and time zone
 * objects, so these are shared by its children and live as long as the page.
 */
import { Component, computed, effect, inject, linkedSignal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { RoutePaths } from '@core/routing/route-paths.model';
import { reportsViewProviders } from '@data/reports/preferences/reports-view.providers';
import { ReportsViewQuery } from '@data/reports/preferences/reports-view.query';
import { ReportProfilesQuery } from '@data/reports/profiles/report-profiles.query';
import { getReportMode } from '@data/reports/report-profile.model';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { RecordPlayerComponent } from '@widgets/recordings/record-player.component';
import { RecordPlayerController } from '@widgets/recordings/record-player.controller';
import { RecordPlayingState } from '@widgets/recordings/record-player.model';
import { SoftphonePageComponent } from '@widgets/softphone-page/softphone-page.component';
import { map } from 'rxjs';
import { reportPagingProviders } from './paging/report-paging.service';
import { ReportPaginatorComponent } from './paging/report-paginator.component';
import { ReportTimeZones } from './results/cells/report-time-zones';
import { ReportLoadingComponent } from './widget/report-loading.component';
import { ReportsViewComponent } from './widget/reports-view.component';

/**
 * Shows the report whose id is in the URL, or the first available report if the user may not open
 * that one.
 */
@Component({
  selector: 'app-reports-page',
  imports: [
    LoadFailureComponent,
    RecordPlayerComponent,
    ReportLoadingComponent,
    ReportPaginatorComponent,
    ReportsViewComponent,
    SoftphonePageComponent,
  ],
  providers: [reportPagingProviders, reportsViewProviders, ReportTimeZones],
  template: `
    <h1 class="screen-reader">Reports</h1>
    <app-softphone-page #page="softphonePage" screen="Reports">
      @if (isAvailable()) {
        <app-report-widget
          [activeReportId]="reportId()"
          [isLegendHidden]="page.isLargeState()"
          [isChartFullscreen]="isChartFullscreen()"
          (chartFullscreen)="isChartFullscreen.set(!isChartFullscreen())"
        />
      } @else if (hasProfiles() || isLoading()) {
        <app-report-loading />
      } @else {
        <app-load-failure (retry)="reportProfilesQuery.reload()" />
      }
      @if (mode() === 'table') {
        <footer footer>
          <app-report-paginator />
          @if (isRecordPlaying()) {
            <app-record-player />
          }
        </footer>
      }
    </app-softphone-page>
  `,
  styleUrl: './reports-page.component.scss',
})
export class ReportsPageComponent {
  protected readonly reportProfilesQuery = inject(ReportProfilesQuery);
  private readonly router = inject(Router);
  private readonly recordPlayerController = inject(RecordPlayerController);
  /**
   * Stays a signal because the router reuses this component when just the id changes. The route's
   * params emit on subscription, as requireSync demands, so there is no undefined first value. A
   * URL without an id gives an empty string.
   */
  protected readonly reportId = toSignal(
    inject(ActivatedRoute).params.pipe(map(({ id }): string => id ?? '')),
    { requireSync: true },
  );
  protected readonly hasProfiles = this.reportProfilesQuery.selectSignal(
    (query) => query.getCount() > 0,
  );
  private readonly availableProfiles = this.reportProfilesQuery.selectSignal((query) =>
    query.getAvailable(),
  );
  /**
   * Checks the available profiles and not all the loaded ones, so a report that is loaded but not
   * available counts as missing and leads to a redirect.
   */
  protected readonly isAvailable = computed(() =>
    this.availableProfiles().some(({ id }) => id === this.reportId()),
  );
  protected readonly isLoading = this.reportProfilesQuery.selectSignal(
    (query) => query.getValue().loading,
  );
  /**
   * Undefined until the first preferences arrive, hence the optional access in mode.
   */
  private readonly preferences = toSignal(inject(ReportsViewQuery).selectActivePreferences());
  private readonly profile = this.reportProfilesQuery.selectSignal((query) =>
    query.getEntity(this.reportId()),
  );
  /**
   * Undefined while no profile with this id is loaded. The footer then stays hidden, because the
   * template shows it just for the table mode.
   */
  protected readonly mode = computed(() => {
    const profile = this.profile();
    return profile && getReportMode(this.preferences()?.mode, profile);
  });
  /**
   * The player sits inside the table footer, so in another mode it isn't shown even if this is
   * true.
   */
  protected readonly isRecordPlaying = computed(
    () => this.recordPlayerController.playingState() !== RecordPlayingState.Stopped,
  );

  /**
   * Reading a required view query before the view exists throws an error, so isChartFullscreen,
   * which depends on it, can't be read in the constructor.
   */
  private readonly softphonePage = viewChild.required(SoftphonePageComponent);
  /**
   * Whether the chart fills the screen. Becomes false when the softphone expands, because the chart
   * would cover the softphone.
   */
  protected readonly isChartFullscreen = linkedSignal({
    // The values themselves are unused; reading them registers the dependencies. When the mode or
    // the size state changes, the computation sets the signal back to false, and between such
    // changes the value set by the template's toggle remains.
    source: () => [this.mode(), this.softphonePage().isLargeState()],
    computation: () => false,
  });

  constructor() {
    inject(AnalyticsService).sendPageView(AnalyticsScreenName.Reports);
    // Runs again when the profiles or the id change, so the user is also redirected if the open
    // report stops being available.
    effect(() => {
      // While there are no profiles it can't be told whether the id is valid, so the URL is kept
      // for when they arrive.
      if (!this.hasProfiles() || this.isAvailable()) return;
      const [firstProfile] = this.availableProfiles();
      // If profiles exist but none is available, the user leaves the reports for the root page.
      const commands = firstProfile ? ['/', RoutePaths.reports, firstProfile.id] : ['/'];
      // Replacing the history entry keeps the Back button from returning to the unavailable URL,
      // which would redirect again.
      void this.router.navigate(commands, { replaceUrl: true });
    });
  }
}
