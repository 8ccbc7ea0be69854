import { Component, computed, inject, linkedSignal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { AnalyticsScreenName } from '@core/analytics/analytics-names.model';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { reportsViewProviders } from '@data/reports/preferences/reports-view.providers';
import { ReportsViewQuery } from '@data/reports/preferences/reports-view.query';
import { ReportProfilesQuery } from '@data/reports/profiles/report-profiles.query';
import { getReportMode } from '@data/reports/report-profile.model';
import { RecordPlayerComponent } from '@widgets/recordings/record-player.component';
import { RecordPlayerController } from '@widgets/recordings/record-player.controller';
import { RecordPlayingState } from '@widgets/recordings/record-player.model';
import { SoftphonePageComponent } from '@widgets/softphone-page/softphone-page.component';
import { map } from 'rxjs';
import { reportPagingProviders } from './paging/report-paging.service';
import { ReportPaginatorComponent } from './paging/report-paginator.component';
import { ReportTimeZones } from './results/cells/report-time-zones';
import { ReportsViewComponent } from './widget/reports-view.component';

/** Shows the report whose id is in the address. */
@Component({
  selector: 'app-reports-page',
  imports: [
    RecordPlayerComponent,
    ReportPaginatorComponent,
    ReportsViewComponent,
    SoftphonePageComponent,
  ],
  providers: [reportPagingProviders, reportsViewProviders, ReportTimeZones],
  template: `
    <app-softphone-page #page="softphonePage" screen="Reports">
      <app-report-widget
        [activeReportId]="id()"
        [isLegendHidden]="page.isLargeState()"
        [isChartFullscreen]="isChartFullscreen()"
        (chartFullscreen)="isChartFullscreen.set(!isChartFullscreen())"
      />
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
  private readonly reportProfilesQuery = inject(ReportProfilesQuery);
  private readonly recordPlayerController = inject(RecordPlayerController);
  protected readonly id = toSignal(
    inject(ActivatedRoute).params.pipe(map(({ id }): string => id)),
    { requireSync: true },
  );
  private readonly preferences = toSignal(inject(ReportsViewQuery).selectActivePreferences());
  private readonly profile = this.reportProfilesQuery.selectSignal((query) =>
    query.getEntity(this.id()),
  );
  protected readonly mode = computed(() => {
    const profile = this.profile();
    return profile && getReportMode(this.preferences()?.mode, profile);
  });
  protected readonly isRecordPlaying = computed(
    () => this.recordPlayerController.playingState() !== RecordPlayingState.Stopped,
  );

  private readonly softphonePage = viewChild.required(SoftphonePageComponent);
  /** Left when the softphone grows, which the chart would cover. */
  protected readonly isChartFullscreen = linkedSignal({
    source: () => [this.mode(), this.softphonePage().isLargeState()],
    computation: () => false,
  });

  constructor() {
    inject(AnalyticsService).sendPageView(AnalyticsScreenName.Reports);
  }
}
