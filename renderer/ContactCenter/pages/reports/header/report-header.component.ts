/*
 * Derives the state of the header's controls from the active report's profile and the current
 * preferences, and turns user actions into new preferences. Data enters through the inputs and
 * passes through computed signals to the template. In the other direction, a handler builds a
 * partial change, `change` merges it into the latest preferences, and the complete result is
 * emitted. The parent has to pass that result back through the `preferences` input, because the
 * controls read the input and not the merged copy.
 */
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
} from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import type { IsoText } from '@core/utils/iso-text.model';
import { assertDefined } from '@core/utils/value-utils.model';
import { ReportAccessControlService } from '@data/access/report-access-control.service';
import {
  countFilters,
  getResetFilters,
  getShownColumnIds,
  type ReportPreferences,
} from '@data/reports/preferences/report-preferences.model';
import type { BreakdownPair } from '@data/reports/report.model';
import { findFilter, getReportMode, type ReportProfile } from '@data/reports/report-profile.model';
import { ChevronComponent } from '@ui-kit/buttons/chevron.component';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import { DropdownFilterButtonComponent } from '@ui-kit/filters/dropdown-filter-button.component';
import { IconFilterComponent } from '@ui-kit/icons/icons.component';
import { NavigationPaneComponent } from '../navigation/navigation-pane.component';
import { BreakdownFilterComponent } from './breakdowns/breakdown-filter.component';
import { ColumnsFilterComponent } from './columns/columns-filter.component';
import { ExportPanelComponent } from './export/export-panel.component';
import { FilterPaneComponent } from './filters/filter-pane.component';
import {
  IconListCondensedComponent,
  IconListRegularComponent,
} from './icons/report-header-icons.component';
import { DateFilterComponent } from './period/date-filter.component';
import {
  changeBreakdowns,
  changeThreshold,
  getPeriodInDays,
  getPeriodLimit,
  isRefreshable,
  type ThresholdKey,
} from './report-header.model';
import { ReportViewSwitcherComponent } from './report-view-switcher.component';
import { ReportSearchBarComponent } from './search/report-search-bar.component';
import { type Segment, SegmentedSwitchComponent } from './segmented-switch.component';
import {
  EffectiveDurationFilterComponent,
  ServiceLevelFilterComponent,
} from './thresholds/threshold-filters.component';

type Density = 'regular' | 'condensed';

/** Shows a tab for each report, and the controls that change the view of the active report. */
@Component({
  selector: 'app-report-header',
  imports: [
    BreakdownFilterComponent,
    ChevronComponent,
    ColumnsFilterComponent,
    DateFilterComponent,
    DropdownFilterButtonComponent,
    EffectiveDurationFilterComponent,
    ExportPanelComponent,
    FilterPaneComponent,
    IconFilterComponent,
    IconLabelDirective,
    NavigationPaneComponent,
    ReportSearchBarComponent,
    ReportViewSwitcherComponent,
    SegmentedSwitchComponent,
    ServiceLevelFilterComponent,
  ],
  templateUrl: './report-header.component.html',
  styleUrl: './report-header.component.scss',
})
export class ReportHeaderComponent {
  /**
   * Must be the id of one of `reportProfiles`, because `profile` looks it up there and asserts
   * that it was found.
   */
  readonly activeReportId = input.required<string>();
  readonly reportProfiles = input.required<readonly ReportProfile[]>();
  readonly preferences = input.required<ReportPreferences>();
  /** The time when the visible data was loaded. */
  readonly lastUpdate = input<IsoText | null>(null);
  /** Whether the report itself is empty, not just the search results. */
  readonly isReportEmpty = input(false, { transform: booleanAttribute });
  /** Emits the complete preferences, not only the changed fields. */
  readonly preferencesChanged = output<ReportPreferences>();
  readonly refreshReport = output();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  private readonly accountCreated = inject(ConfigStateQuery).selectSignal(
    (query) => query.subscriptionLimits?.CreatedDateTime ?? '',
  );
  private readonly reportAccessControlService = inject(ReportAccessControlService);

  /**
   * The preferences, including changes that haven't reached the `preferences` input yet. Without
   * these changes, a second change before the next render would undo the first.
   */
  private readonly latestPreferences = linkedSignal(() => this.preferences());

  protected readonly isPaneOpen = signal(false);
  /**
   * The other computed signals build on this one, so switching the active report updates the
   * available filters, breakdowns and columns together.
   */
  protected readonly profile = computed(() =>
    assertDefined(this.reportProfiles().find(({ id }) => id === this.activeReportId())),
  );
  private readonly structure = computed(() => this.profile().reportStructure);
  protected readonly mode = computed(() => getReportMode(this.preferences().mode, this.profile()));
  protected readonly shownColumns = computed(() =>
    getShownColumnIds(this.preferences(), this.profile()),
  );
  protected readonly filtersCount = computed(() =>
    countFilters(this.preferences(), this.profile()),
  );
  /**
   * Needs both the user's permission and a profile that lists 'csv'. A profile without an export
   * list is not exportable.
   */
  protected readonly isExportable = computed(
    () => this.reportAccessControlService.mayExport() && !!this.profile().export?.includes('csv'),
  );

  /**
   * The threshold and search signals look up a filter in the profile, so it is the report's
   * definition that decides whether there is one, not the user's stored filters.
   */
  protected readonly serviceLevel = computed(() => findFilter(this.profile(), 'service-level'));
  protected readonly effectiveDuration = computed(() =>
    findFilter(this.profile(), 'effective-duration'),
  );
  protected readonly hasSearch = computed(() => !!findFilter(this.profile(), 'search'));

  /** The breakdowns that the user can choose, or undefined if they can't be changed. */
  protected readonly breakdowns = computed(() => {
    // Undefined covers two cases: the report has no breakdowns, or it has them but marks them as
    // hidden.
    const { breakdowns } = this.structure();
    return breakdowns?.hidden ? undefined : breakdowns;
  });
  /**
   * Null if the period has no start or no end date.
   */
  protected readonly periodInDays = computed(() =>
    getPeriodInDays(this.preferences().period, this.accountCreated()),
  );
  /**
   * The lower of the limits for the two chosen breakdowns. With 30 days for 'hour' and 90 for
   * 'day', choosing both gives 30. A structure without limits gives null, which means unlimited.
   */
  protected readonly periodLimit = computed(() =>
    getPeriodLimit(this.preferences().breakdowns, this.structure().breakdowns?.limitsInDays),
  );
  /**
   * Inside the callback, the bare name refers to the imported function, not to this signal.
   */
  protected readonly isRefreshable = computed(() =>
    isRefreshable(this.preferences().period, this.lastUpdate()),
  );

  /**
   * An empty report has nothing to search, but while a search is stored the bar must stay usable,
   * or the user couldn't clear it. `target` can be a string or a list of numbers, and `length`
   * works for both.
   */
  protected readonly isSearchBlocked = computed(
    () => this.isReportEmpty() && this.preferences().search.target.length === 0,
  );

  protected readonly densities: readonly Segment<Density>[] = [
    { id: 'regular', label: 'Regular density', icon: IconListRegularComponent },
    { id: 'condensed', label: 'Condensed density', icon: IconListCondensedComponent },
  ];

  /**
   * Every change to the preferences goes through here. The merge is shallow, so a nested value
   * such as `filters` must be passed complete: its old entries are replaced, not combined. The
   * signal is updated before emitting, so that a second call in the same turn builds on the first.
   */
  protected change(changes: Partial<ReportPreferences>): void {
    this.latestPreferences.update((preferences) => ({ ...preferences, ...changes }));
    this.preferencesChanged.emit(this.latestPreferences());
  }

  /**
   * `getResetFilters` receives the current filters as well as the profile, and its result replaces
   * the whole `filters` object.
   */
  protected resetFilters(): void {
    this.change({ filters: getResetFilters(this.preferences().filters, this.profile()) });
  }

  /**
   * Calls the imported function of the same name. Its result may contain `shownColumns` too,
   * because removing the last time breakdown also hides the columns that depend on one. Both
   * fields are emitted in one update.
   */
  protected changeBreakdowns(breakdowns: BreakdownPair): void {
    this.change(changeBreakdowns(breakdowns, this.preferences(), this.profile()));
  }

  /**
   * The model function returns a full set of filters in which a threshold equal to the report's
   * default is left out, so the other filters survive the shallow merge in `change`.
   */
  protected changeThreshold(key: ThresholdKey, value: number): void {
    const { filters } = this.preferences();
    this.change({ filters: changeThreshold(key, value, filters, this.profile()) });
  }

  /**
   * The preferences store the density as the boolean `isCompact`, so the switch's two ids are
   * translated here.
   */
  protected changeDensity(density: Density): void {
    const value = density === 'regular' ? 'Regular' : 'Condensed ';
    this.analyticsService.sendEvent('RowHeight', this.analyticsScreen.value, { value });
    this.change({ isCompact: density === 'condensed' });
  }

  /**
   * Only reports usage. The breakdowns themselves change through `changeBreakdowns`.
   */
  protected sendBreakdownEvent(): void {
    this.analyticsService.sendEvent('Breakdown', this.analyticsScreen.value);
  }
}
