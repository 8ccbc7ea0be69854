/*
 * Connects the stored view state of reports with the widget that shows one of them. The active
 * report id comes in as an input and is pushed to the view service; the active preferences come
 * back through the query, and the profile, mode and columns are derived from them. Changes by the
 * user take the same route through the service's update, so this class keeps no copy of its own.
 */
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  inject,
  input,
  output,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { compact } from '@core/utils/array-utils.model';
import {
  getShownColumnIds,
  type ReportPreferences,
} from '@data/reports/preferences/report-preferences.model';
import { ReportsViewQuery } from '@data/reports/preferences/reports-view.query';
import { ReportsViewService } from '@data/reports/preferences/reports-view.service';
import { ReportProfilesQuery } from '@data/reports/profiles/report-profiles.query';
import { getReportMode } from '@data/reports/report-profile.model';
import type { ReportSorting } from '@data/reports/report-sorting.model';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { ReportHeaderComponent } from '../header/report-header.component';
import { ResultsChartWrapperComponent } from '../results/chart/results-chart-wrapper.component';
import { ReportLoader } from './report-loader';
import { ResultsTableWrapperComponent } from './results-table-wrapper.component';

@Component({
  selector: 'app-report-widget',
  imports: [
    LoadFailureComponent,
    ReportHeaderComponent,
    ResultsChartWrapperComponent,
    ResultsTableWrapperComponent,
  ],
  providers: [ReportLoader],
  templateUrl: './reports-view.component.html',
  styleUrl: './reports-view.component.scss',
})
export class ReportsViewComponent {
  readonly activeReportId = input.required<string>();
  readonly isLegendHidden = input(false, { transform: booleanAttribute });
  readonly isChartFullscreen = input(false, { transform: booleanAttribute });
  readonly chartFullscreen = output();

  private readonly reportProfilesQuery = inject(ReportProfilesQuery);
  private readonly reportsViewQuery = inject(ReportsViewQuery);
  private readonly reportsViewService = inject(ReportsViewService);
  protected readonly reportLoader = inject(ReportLoader);

  protected readonly profiles = this.reportProfilesQuery.selectSignal((query) =>
    query.getAvailable(),
  );
  /**
   * Undefined until the query first emits, which is why the signals below guard against missing
   * preferences.
   */
  protected readonly preferences = toSignal(this.reportsViewQuery.selectActivePreferences());
  protected readonly profile = this.reportProfilesQuery.selectSignal((query) =>
    query.getEntity(this.preferences()?.reportProfileId ?? ''),
  );
  protected readonly results = this.reportsViewQuery.selectSignal(
    (query) => query.getValue().results,
  );
  protected readonly data = computed(() => this.results().answer?.data ?? null);
  /** Whether the report itself is empty, not just the search results. */
  protected readonly isEmpty = computed(() => {
    // Without an answer, the comparison is undefined === 0 and gives false, so a report that is
    // still loading does not count as empty. Zero nodes with a non-empty search target give false
    // too.
    const { answer } = this.results();
    return answer?.data.nodes.length === 0 && answer.request.search.target.length === 0;
  });
  protected readonly mode = computed(() => {
    const profile = this.profile();
    return profile && getReportMode(this.preferences()?.mode, profile);
  });
  /**
   * Breakdowns must come before the other columns, because the table wrapper expects that order.
   * Either breakdown can be missing: with only a primary "agent" and the columns "calls" and
   * "duration", the result is agent, calls, duration.
   */
  protected readonly shownColumns = computed(() => {
    const [preferences, profile] = [this.preferences(), this.profile()];
    if (!preferences || !profile) return [];
    const { primary, secondary } = preferences.breakdowns ?? {};
    return compact([primary, secondary, ...getShownColumnIds(preferences, profile)]);
  });

  constructor() {
    // A required input can't be read while the constructor runs. The effect defers the read and
    // repeats it when the id changes.
    effect(() => this.reportsViewService.setActiveId(this.activeReportId()));
  }

  /**
   * Takes the id from the preferences themselves, so a change goes to the report it belongs to
   * even if another one has become active.
   */
  protected updatePreferences(preferences: ReportPreferences): void {
    this.reportsViewService.update(preferences.reportProfileId, preferences);
  }

  protected updateSorting(reportId: string, sorting: ReportSorting): void {
    this.reportsViewService.update(reportId, { sorting });
  }
}
