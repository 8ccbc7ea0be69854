/*
 * Sends an analytics event when the sorting of a column changes or is removed, together with the
 * value of the current analytics screen.
 */
import { inject, Service } from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import type { ReportColumn } from '@data/reports/report-profile.model';
import type { ReportColumnSorting } from '@data/reports/report-sorting.model';

@Service()
export class ResultsTableAnalyticsService {
  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  sendSortingEvent(
    { id, ordering }: Pick<ReportColumn, 'id' | 'ordering'>,
    sorting: ReportColumnSorting | null,
  ): void {
    // A removed sorting has no id, so the id of the column's first ordering is sent instead, with
    // 'NULL' as the order. Throws if the column has no ordering either.
    const sortedBy = sorting?.id ?? ordering[0]?.id;
    if (sortedBy === undefined) throw new Error('unknown sorting id');
    this.analyticsService.sendEvent('Report_SortBy', this.analyticsScreen.value, {
      Column: id,
      'Sorting Order': sorting ? sorting.order.toUpperCase() : 'NULL',
      'Sorted By': sortedBy,
    });
  }
}
