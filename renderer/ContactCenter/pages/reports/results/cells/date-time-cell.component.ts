import { Component, computed, inject, input, untracked } from '@angular/core';
import { UserDatePipe } from '@data/people/user-date.pipe';
import type { DateTime } from 'luxon';
import { ReportTimeZones } from './report-time-zones';

/** Shows a moment in the time zone of the report. */
@Component({
  selector: 'app-date-time-cell',
  imports: [UserDatePipe],
  template: `
    @if (timeZone(); as timeZone) {
      {{ date() | userDate: 'MMM d, yyyy, hh:mm:ss a' : timeZone }}
    }
  `,
})
export class DateTimeCellComponent {
  readonly reportId = input.required<string>();
  readonly date = input.required<Date | DateTime | string>();

  private readonly reportTimeZones = inject(ReportTimeZones);
  protected readonly timeZone = computed(() => {
    const reportId = this.reportId();
    return untracked(() => this.reportTimeZones.get(reportId))();
  });
}
