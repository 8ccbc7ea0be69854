/*
 * Formats a date in the time zone that `ReportTimeZones` provides for the report, and shows
 * nothing until that zone is known.
 */
import { Component, computed, inject, input, untracked } from '@angular/core';
import { formatExactTime } from '@core/utils/date-format.model';
import type { DateTime } from 'luxon';
import { ReportTimeZones } from './report-time-zones';

/** Shows a date and time in the time zone of the report. */
@Component({
  selector: 'app-date-time-cell',
  template: '{{ text() }}',
})
export class DateTimeCellComponent {
  readonly reportId = input.required<string>();
  readonly date = input.required<Date | DateTime | string>();

  private readonly reportTimeZones = inject(ReportTimeZones);
  protected readonly text = computed(() => {
    const reportId = this.reportId();
    // Only the `get` call is untracked, so signals read inside it don't become dependencies. The
    // signal it returns is read outside, so the text updates when the zone arrives.
    const timeZone = untracked(() => this.reportTimeZones.get(reportId))();
    return timeZone ? formatExactTime(this.date(), timeZone) : '';
  });
}
