/*
 * Shows the filters that a report's profile asks for and merges each change into the full set of
 * selected filters. The parent passes in the current filters, change emits a complete new set, and
 * the pane shows it once the parent passes it back. Analytics events for applying and resetting
 * are sent by separate methods that don't change any filter. The pane provides one
 * FilterLoadFailures for the filters inside it, so they share error toasts and their subscriptions
 * end with the pane.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { ConfigStateQuery } from '@core/config/config-state.query';
import { isSystemDispositionId } from '@data/dispositions/disposition.model';
import { UserFilterComponent } from '@data/people/user-filter.component';
import type { ReportFilters } from '@data/reports/preferences/report-preferences.model';
import { isMessageLogReportProfileId } from '@data/reports/report.model';
import type { ReportProfile } from '@data/reports/report-profile.model';
import { isManagingRole } from '@data/users/user-rules.model';
import { WorkgroupsFilterComponent } from '@data/users-groups/workgroups-filter.component';
import { BusinessNumberFilterComponent } from './business-number-filter.component';
import { CampaignsFilterComponent } from './campaigns-filter.component';
import {
  DirectionsFilterComponent,
  MediaFilterComponent,
  MessageTypeFilterComponent,
  ResultsFilterComponent,
} from './choice-filters.component';
import { DispositionsFilterComponent } from './dispositions-filter.component';
import { FilterLoadFailures } from './filter-load-failures';

/** Shows the filters of a report, except for the period, the search and the thresholds. */
@Component({
  selector: 'app-filter-pane',
  imports: [
    BusinessNumberFilterComponent,
    CampaignsFilterComponent,
    DirectionsFilterComponent,
    DispositionsFilterComponent,
    MediaFilterComponent,
    MessageTypeFilterComponent,
    ResultsFilterComponent,
    UserFilterComponent,
    WorkgroupsFilterComponent,
  ],
  providers: [FilterLoadFailures],
  templateUrl: './filter-pane.component.html',
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--space-s);
    }
  `,
})
export class FilterPaneComponent {
  readonly reportProfile = input.required<ReportProfile>();
  readonly selectedFilters = input.required<ReportFilters>();
  readonly filterChanged = output<ReportFilters>();

  private readonly analyticsScreen = inject(AnalyticsScreen);
  private readonly analyticsService = inject(AnalyticsService);
  /**
   * Without a loaded profile, the check runs on an empty role. The signal updates when the store
   * does.
   */
  protected readonly isManager = inject(ConfigStateQuery).selectSignal((query) =>
    isManagingRole(query.getValue().profile?.role ?? ''),
  );
  /**
   * Follows the profile, so switching to another report changes which filters are available.
   */
  protected readonly filters = computed(() => this.reportProfile().reportStructure.filters);
  /**
   * Exposed, like the next field, because the template can't call imported functions directly.
   */
  protected readonly isMessageLogReportProfileId = isMessageLogReportProfileId;
  protected readonly isSystemDispositionId = isSystemDispositionId;

  /**
   * Takes just the filters that changed. The later spread wins, so a given key replaces the
   * selected value and the other keys stay. An empty list is a value too and clears that filter.
   * The input object isn't modified.
   */
  protected change(filters: ReportFilters): void {
    this.filterChanged.emit({ ...this.selectedFilters(), ...filters });
  }

  /**
   * Values can be lists or booleans, so they are sent as JSON text: a list with SMS becomes
   * ["SMS"], and true becomes "true".
   */
  protected sendApplyEvent(name: string, value: unknown): void {
    this.analyticsService.sendEvent('Filters_Apply', this.analyticsScreen.value, {
      value: JSON.stringify(value),
      'Filter Name': name,
    });
  }

  /**
   * Sends no value, because the name of the filter says which one was cleared.
   */
  protected sendResetEvent(name: string): void {
    this.analyticsService.sendEvent('Filters_Reset', this.analyticsScreen.value, {
      'Filter Name': name,
    });
  }
}
