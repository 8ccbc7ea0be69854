/*
 * Shows a campaign's start and end dates with the number of days between them. A single missing
 * date is marked as not specified, and a dash stands for two missing ones.
 */
import { Component, computed, input } from '@angular/core';
import { daysBetween } from '@core/utils/date-utils.model';
import type { IsoText } from '@core/utils/iso-text.model';
import { UserDatePipe } from '@data/people/user-date.pipe';

@Component({
  selector: 'app-campaign-schedule',
  imports: [UserDatePipe],
  template: `
    @if (dateStart() || dateEnd()) {
      <div>
        @if (dateStart(); as start) {
          {{ start | userDate: format }}
        } @else {
          <i>not specified</i>
        }
        -
        @if (dateEnd(); as end) {
          {{ end | userDate: format }}
        } @else {
          <i>not specified</i>
        }
      </div>
      @if (days(); as days) {
        <div>{{ days }} days</div>
      }
    } @else {
      —
    }
  `,
})
export class CampaignScheduleComponent {
  readonly dateStart = input<IsoText>();
  readonly dateEnd = input<IsoText>();

  protected readonly format = 'MMM dd, yyyy';
  /**
   * Zero is falsy, so the template then leaves out the line with the days. That happens when a
   * date is missing, and also when `daysBetween` itself gives 0.
   */
  protected readonly days = computed(() => {
    const [start, end] = [this.dateStart(), this.dateEnd()];
    return start && end ? daysBetween(start, end) : 0;
  });
}
