import { inject, Service } from '@angular/core';
import { arraysEqual, unique } from '@core/utils/array-utils.model';
import { assertDefined } from '@core/utils/value-utils.model';
import { ReportProfilesQuery } from '../profiles/report-profiles.query';
import { getDefaultColumnIds, type ReportProfile } from '../report-profile.model';
import { failLoading, type ReportAnswer, startLoading } from '../report-results.model';
import type { ReportQueryParams } from '../requests/report-query-params.model';
import type { ReportPreferences } from './report-preferences.model';
import { ReportPreferencesStorage } from './report-preferences.storage';
import { ReportQueryParamsService } from './report-query-params.service';
import { ReportsViewQuery } from './reports-view.query';
import { noResults, ReportsViewStore } from './reports-view.store';

/** Returns the ids without duplicates, or undefined if these are the default columns. */
function getCustomColumnIds(
  columnIds: readonly string[] | undefined,
  profile: ReportProfile,
): readonly string[] | undefined {
  if (!columnIds) return undefined;
  const uniqueIds = unique(columnIds);
  const areDefaultColumns = arraysEqual(uniqueIds, getDefaultColumnIds(profile));
  return areDefaultColumns ? undefined : uniqueIds;
}

/** Changes the user's report settings, and stores the results of the active report. */
@Service({ autoProvided: false })
export class ReportsViewService {
  private readonly reportPreferencesStorage = inject(ReportPreferencesStorage);
  private readonly reportProfilesQuery = inject(ReportProfilesQuery);
  private readonly reportQueryParamsService = inject(ReportQueryParamsService);
  private readonly reportsViewQuery = inject(ReportsViewQuery);
  private readonly reportsViewStore = inject(ReportsViewStore);

  /** Sets the report to show, and removes the results of the previous report. */
  setActiveId(reportId: string | null): void {
    if (reportId === this.reportsViewStore.getActiveId()) return;
    this.reportsViewStore.update({ active: reportId, results: noResults });
  }

  /**
   * Changes the settings of a report. Changing the filters also removes the employee from the URL.
   * Otherwise, that employee would override the employee filter.
   */
  update(reportId: string, changes: Partial<ReportPreferences>): void {
    const profile = assertDefined(
      this.reportProfilesQuery.getEntity(reportId),
      `ReportsViewService::update: Unknown ${reportId} profile`,
    );
    const preferences = { ...this.reportsViewQuery.getPreferences(profile), ...changes };
    const changedPreferences = {
      ...preferences,
      shownColumns: getCustomColumnIds(preferences.shownColumns, profile),
    };
    if (changes.filters) void this.reportQueryParamsService.removeEmployeeFromUrl();
    this.reportsViewStore.replaceMany([changedPreferences]);
    this.reportPreferencesStorage.save(changedPreferences);
  }

  startLoading(): void {
    this.reportsViewStore.update(({ results }) => ({ results: startLoading(results) }));
  }

  setAnswer(answer: ReportAnswer): void {
    this.reportsViewStore.update({ results: { state: 'shown', answer } });
  }

  setFailed(request: ReportQueryParams): void {
    this.reportsViewStore.update(({ results }) => ({ results: failLoading(results, request) }));
  }
}
